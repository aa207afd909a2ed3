import type { SharedStretch } from '../shares'
import {
  appShareCasePage,
  appShareCaseRead,
  appShareCaseStatisticNum,
  audioRecord,
  organizationUserInfoList,
  outShareCaseRecord,
  outShareCaseToken,
  shareCaseRecord,
  shareCaseSave,
  shareCaseUser,
} from '@/api/voiceShare'
import { changes, reads, visit } from '../../core/writes'
import { shares } from '../shares'

const [audioId] = visit.recordingIds as [string]
const [shared] = shares as [SharedStretch]
const unread = shares.find(({ receivers }) => receivers.get('103') === false)!
const stretch = { audioId, remark: '', beginTime: 0, endTime: 9000 }

export default [
  changes(shareCaseSave, stretch),
  changes(shareCaseUser, async ask => ({ caseShareRecordId: await ask(shareCaseSave, stretch), toUserIds: ['103'] }), { open: 'project' }),
  changes(appShareCaseRead, { caseShareRecordId: unread.id }, { by: '13600002103' }),
  changes(shareCaseRecord, { caseShareRecordId: shared.id, type: 1 }, { open: 'project' }),
  changes(audioRecord, { audioId, type: 1 }),
  changes(outShareCaseRecord, async ask => ({ caseShareRecordId: shared.id, token: await ask(outShareCaseToken, { caseShareRecordId: shared.id }), type: 1 as const, macId: 'a phone' }), { open: 'public' }),
]

export const reading = reads(appShareCasePage, appShareCaseStatisticNum, organizationUserInfoList)
