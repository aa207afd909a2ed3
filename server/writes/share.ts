import { appShareCasePage, appShareCaseStatisticNum, organizationUserInfoList, shareCaseSave, shareCaseUser } from '@/api/voiceShare'
import { changes, reads, visit } from '../writes'

const [audioId] = visit.recordingIds as [string]
const stretch = { audioId, remark: '', beginTime: 0, endTime: 9000 }

export default [
  changes(shareCaseSave, stretch),
  changes(shareCaseUser, async ask => ({ caseShareRecordId: await ask(shareCaseSave, stretch), toUserIds: ['103'] }), { open: 'project' }),
]

export const reading = reads(appShareCasePage, appShareCaseStatisticNum, organizationUserInfoList)
