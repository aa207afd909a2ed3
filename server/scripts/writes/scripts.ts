import { editContributeApi, essayCommitApi, essayRecordApi, getContributeApi, getEssayListApi, getMyEssayListApi } from '@/api/essay'
import { uploadFiled } from '@/api/file'
import {
  addComment,
  deleteComment,
  feedbackBad,
  feedbackGood,
  feedbackInfo,
  getComments,
  outStandardRhetoricContext,
  rhetoricRead,
  standardRhetoricAddContext,
  upReadRate,
} from '@/api/rhetoric'
import { changes, reads, visit } from '../../core/writes'
import { contributionsIn, lessonsIn, statusOf } from '../essays'
import { scriptsOf, sentencesOf } from '../scriptCentre'

const project = { open: 'project' } as const
const script = scriptsOf(visit.estateId)[0]!
const sentence = sentencesOf(script).at(-1)!
const about = { infoId: script.id, rhetoricContextId: sentence.id }
const titleId = script.titles[0]!.children![0]!.id
const comment = { contextId: sentence.id, comment: '讲得清楚', ifAnon: 0 as const }

const lesson = lessonsIn({ tenantId: '301' })[0]!
const waiting = contributionsIn({ tenantId: '301' }).find(essay => essay.authorId === '101' && statusOf(essay) === 0)!

export default [
  changes(outStandardRhetoricContext, { id: script.id, tags: [], userId: '101' }, { open: 'public' }),
  changes(upReadRate, { infoId: script.id, rate: 60 }, project),
  changes(rhetoricRead, { rhetoricInfoId: script.id, rhetoricContextId: sentence.id }, project),
  changes(standardRhetoricAddContext, { infoId: script.id, titleId, rhetoricContext: '临湖的户型' }, project),
  changes(addComment, comment, project),
  changes(deleteComment, async (ask) => {
    await ask(addComment, comment)
    return { id: (await ask(getComments, { contextId: sentence.id, userId: '101' })).at(-1)!.id }
  }),
  changes(feedbackBad, about, project),
  changes(feedbackGood, about, project),

  changes(essayCommitApi, { essayCollectCommitInfos: [{ speechId: lesson.speechId, essayList: ['欢迎您，先坐下喝杯茶'] }] }, project),
  changes(editContributeApi, { essayId: waiting.id, essay: '明晚八点我给您打个电话' }),
  changes(essayRecordApi, async (ask) => {
    const { id: fileId } = await ask(uploadFiled, { file: new File(['x'], 'a.webm') })
    return { essayId: lesson.id, fileId, fileSize: '' as const, duration: 3 }
  }, project),
]

export const reading = reads(feedbackInfo, getContributeApi, getEssayListApi, getMyEssayListApi)
