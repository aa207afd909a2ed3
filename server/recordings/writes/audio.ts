import { analysisCheck, appUploadApi, nlpMark, speechDetail } from '@/api/audio'
import { bindVisitApi } from '@/api/binding'
import { releaseV2Check, ruleMapPost } from '@/api/model'
import { commentarySave, commentaryUserAuthList, editAudioApi } from '@/api/recording'
import { boardAudio, listApi } from '@/api/recordingList'
import { audioSplitText } from '@/api/visitList'
import { changes, manager, reads, visit } from '../../core/writes'
import { hits, talkPoints } from '../../models/models'

const [audioId] = visit.recordingIds as [string]
const { hitId, modelId } = hits.find(hit => hit.audioId === audioId)!

const noRules = { positiveRuleMapList: [], negativeRuleMapList: [] }

export default [
  changes(nlpMark, { hitId, modelId, feedback: 2, illustrate: '' }),
  changes(analysisCheck, { id: hitId, modelId, checkStatus: 2 }, { by: manager }),
  changes(editAudioApi, { id: audioId, hasValid: 0, invalidReason: '测试录音' }),
  changes(commentarySave, { commentaryText: { commentaryId: '', audioId, beginTime: 0, endTime: 9000, text: '您好' }, commentaryInfo: { toUserId: '', text: '讲得清楚' } } as never),
  changes(ruleMapPost, { ...noRules, speechId: talkPoints[0]!.id, hasLabel: 1 } as never, { by: manager }),
  changes(bindVisitApi, { visitIds: [visit.id], audioId, rebind: true, modelIds: ['801'] }),
  changes(appUploadApi, { recordTime: '2026-05-01 10:00:00', duration: 600000, fileUrl: '/files/speech.mp3', fileId: '1', uploadId: '1', previewUrl: '' }, { open: 'anyone' }),
]

export const reading = reads(speechDetail, commentaryUserAuthList, listApi, boardAudio, audioSplitText, releaseV2Check)
