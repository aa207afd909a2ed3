import type { Me } from '../../account/sessions'
import type { PointChoice } from '../../models/pointChoice'
import type { EssayFact } from '../essays'
import type { EssayRow } from '@/api/essay'
import {
  editContributeApi,
  essayCollectBySpeech,
  essayCommitApi,
  essayCommitInfoApi,
  essayRecordApi,
  fetchModelCurrentListApi,
  getContributeApi,
  getEssayDetailApi,
  getEssayListApi,
  getMyEssayListApi,
} from '@/api/essay'
import { firstCharacters } from '@/utils/text'
import { personOf } from '../../account/people'
import { uploads } from '../../core/files'
import { answer, newId, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { formatTimestamp } from '../../core/texts'
import { dimensionsOf, modelsOf, NEEDS, SALES, talkPointOf } from '../../models/modelOutline'
import { isChosen } from '../../models/pointChoice'
import {
  addStudy,
  contribute,
  contributionsIn,
  essays,
  isAccepted,
  lessonsIn,
  pathOf,
  rewrite,
  statusOf,
  studies,
} from '../essays'

const MAX_LENGTH = 500
const DISABLED = -1

function rowOf({ id: essayId, essay, essayType, createTime, authorId, speechId }: EssayFact): EssayRow {
  return { essayId, essay, essayType, createTime: formatTimestamp(createTime), avatar: personOf(authorId)!.avatar, ...pathOf(speechId) }
}

const isAbout = ({ speechId }: EssayFact, choice: PointChoice) => isChosen(talkPointOf(speechId)!, choice)

answer(essayCollectBySpeech, ({ speechId }, { tenantId }) => {
  const lessons = lessonsIn({ tenantId, speechIds: [speechId] })
  return lessons.map(({ id, essay, essayType, authorId }) => {
    const { name, avatar } = personOf(authorId)!
    return { id, essay, essayType, user: { name, avatar } }
  })
})

/** The models from which consultants learn: how to present a home, and how to ask what a customer needs. */
const taughtModels = ({ tenantId }: Me) => [SALES, NEEDS].flatMap(category => modelsOf(tenantId, category))

answer(fetchModelCurrentListApi, (_, me) => taughtModels(me).map(({ id: modelId, modelName }) => ({
  modelId,
  modelName,
  dimensionInfos: dimensionsOf(modelId).map(({ id: dimensionId, name: dimensionName, speechIds }) => ({
    dimensionId,
    dimensionName,
    speechInfos: speechIds.map(speechId => ({ speechId, speechName: talkPointOf(speechId)!.name })),
  })),
})))

// ── Learning ────────────────────────────────────────────────────────────────

function studyStatusOf(essay: EssayFact, { userId }: Me): number {
  return statusOf(essay) === DISABLED ? 2 : Number(studies.some(({ essayId, userId: reader }) => essayId === essay.id && reader === userId))
}

/** Includes essays that were disabled later: users can still read them. */
function lessonsFor({ tenantId }: Me): EssayFact[] {
  return essays.filter(essay => essay.tenantId === tenantId && (isAccepted(essay) || statusOf(essay) === DISABLED))
}

answer(getEssayListApi, (form, me) => {
  const isInState = (essay: EssayFact) => [null, studyStatusOf(essay, me)].includes(form.studyStatus)
  const essays = lessonsFor(me).filter(essay => isAbout(essay, form) && isInState(essay))
  return pageOf(essays, form, essay => ({ ...rowOf(essay), studyStatus: studyStatusOf(essay, me) }))
})

const lessonFor = (me: Me, id: string) => lessonsFor(me).find(essay => essay.id === id) ?? refuse('该范文不存在')

answer(getEssayDetailApi, ({ essayId }, me) => {
  const readings = studies.filter(study => study.essayId === essayId)
  const readers = new Set(readings.map(({ userId }) => userId))
  const ownReadings = readings.filter(({ userId }) => userId === me.userId).reverse()
  return {
    ...rowOf(lessonFor(me, essayId)),
    studyUserList: [...readers].map(userId => ({ userId, avatar: personOf(userId)!.avatar })),
    essayRecordList: ownReadings.map(({ url, createTime }) => ({ fileId: { id: url, url }, createTime: formatTimestamp(createTime) })),
  }
})

answer(essayRecordApi, ({ essayId, fileId, duration }, me) => {
  const lesson = lessonFor(me, essayId)
  if (!isAccepted(lesson))
    refuse('该范文已禁用')
  if (!uploads.has(fileId))
    refuse('没有收到录音')
  addStudy(essayId, me.userId, fileId, duration)
  return null
})

// ── Contributing ────────────────────────────────────────────────────────────

const contributedBy = ({ tenantId, userId }: Me) => contributionsIn({ tenantId }).filter(({ authorId }) => authorId === userId)

answer(getContributeApi, (_, me) => {
  const contributed = contributedBy(me)
  return { contributedNum: contributed.length, acceptedNum: contributed.filter(isAccepted).length }
})

answer(getMyEssayListApi, (form, me) => {
  const essays = contributedBy(me).filter(essay => isAbout(essay, form) && [null, statusOf(essay)].includes(form.status as never))
  return pageOf(essays, form, essay => ({ ...rowOf(essay), status: statusOf(essay) }))
})

const cleanEssay = (text: string) => firstCharacters(text.trim(), MAX_LENGTH) || refuse('内容不能为空')

answer(editContributeApi, ({ essayId, essay: text }, me) => {
  const essay = contributedBy(me).find(({ id }) => id === essayId) ?? refuse('该范文不存在')
  if (statusOf(essay) !== 0)
    refuse('该范文已审核，不能修改')
  rewrite(essay, cleanEssay(text))
  return null
})

/** The app asks for contributions to talk points that have fewer essays than this. */
const MIN_ESSAYS = 2

answer(essayCommitInfoApi, (_, me) => taughtModels(me)
  .flatMap(({ id }) => dimensionsOf(id).flatMap(({ speechIds }) => speechIds))
  .map(speechId => ({ speechId, lessons: lessonsIn({ tenantId: me.tenantId, speechIds: [speechId] }) }))
  .filter(({ lessons }) => lessons.length < MIN_ESSAYS)
  .map(({ speechId, lessons }) => ({
    speechId,
    ...pathOf(speechId),
    standardEssayList: lessons.filter(({ essayType }) => essayType === 1).map(({ essay }) => essay),
  })))

answer(essayCommitApi, ({ essayCollectCommitInfos }, { tenantId, userId }) => {
  const contributions = essayCollectCommitInfos.flatMap(({ speechId, essayList }) => essayList
    .filter(text => text.trim())
    .map(text => ({ speechId, essay: cleanEssay(text) })))
  if (!contributions.length)
    refuse('请先填写范文')
  const modelIds = modelsOf(tenantId).map(({ id }) => id)
  if (!contributions.every(({ speechId }) => modelIds.includes(talkPointOf(speechId)?.modelId ?? '')))
    refuse('该话术点不存在')
  contributions.forEach(({ speechId, essay }) => contribute({ id: newId(), tenantId, speechId, authorId: userId, essay }))
  return null
})
