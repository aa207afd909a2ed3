import type { Visit } from '../visits'
import { updateCusAvatar } from '@/api/account'
import { approvalNo, approvalOk } from '@/api/approval'
import { boardTeam, boardUser } from '@/api/cockpit'
import { cardDetailInfo, cardFlowList, labelDetail, visitScoreCardInfo, visitScoreCardReset, visitScoreSellingPointReach } from '@/api/customerCards'
import { uploadFiled } from '@/api/file'
import { audioBindGroupApi, fetchCanBindAudiosApi, fetchVisitBindAudiosApi, fetchVisitMajorSalesApi, fetchVisitMinorSalesApi, fetchVisitSpecialApi, fetchVisitUnbindAudiosApi, visitBatchAnalyze, visitDetailInfo } from '@/api/visit'
import { boardVisit, customerRecord, visitList } from '@/api/visitList'
import { fetchAddVisitApi, fetchVisitAddNext } from '@/api/visitOrder'
import { changes, manager, reads, visit } from '../../core/writes'
import { approvals, askApproval } from '../approvals'
import { isRecorded, visits } from '../visits'

const visitId = visit.id
const audioIds = [visit.recordingIds[0]!]
/** One request gives a visit of 陈婉清 to a colleague, another removes the recording of a visit. So each of them has its own visit. */
const [handedOn, unbound] = visits
  .filter(({ userId, estateId }) => userId === visit.userId && estateId === visit.estateId)
  .filter(isRecorded)
  .slice(-2) as [Visit, Visit]
const order = { name: '钱先生', phone: '13900001234', gender: 1, userId: '102', minorUserIds: [], visitTime: '2026-05-01 10:00:00', visitCount: 1 }

export default [
  changes(fetchVisitSpecialApi, { visitId, visitSpecial: true, visitType: '1', visitLabel: 'other', specialReason: '同行' } as never),
  changes(fetchVisitMinorSalesApi, { visitId, minorUserIds: ['103'] }),
  changes(fetchVisitUnbindAudiosApi, { visitId: unbound.id, audioIds: unbound.recordingIds } as never),
  changes(fetchVisitBindAudiosApi, { visitId, audioIds, modelIds: ['801'] } as never),
  changes(visitBatchAnalyze, { ids: [visitId], modelIds: ['801', '802'], analyzeType: 1, clearCategoryResult: true }),
  changes(visitScoreCardReset, { customerId: visit.customerId, visitId, hasReset: 0, score: '7' } as never, { by: '13600002108' }),
  changes(fetchAddVisitApi, order as never, { open: 'project' }),
  changes(approvalOk, { approvalId: approvals[0]!.id }, { by: manager }),
  changes(approvalNo, () => {
    askApproval(visit, visit.userId, { visitLabel: 'other', specialReason: '同行', valid: false })
    return { approvalId: approvals.at(-1)!.id }
  }, { by: manager }),
  changes(updateCusAvatar, async ask => ({ avatar: (await ask(uploadFiled, { file: new File(['x'], 'a.png') })).id, visitId })),
  changes(fetchVisitMajorSalesApi, { visitId: handedOn.id, majorSaleUserId: '102' }),
]

export const reading = reads(
  audioBindGroupApi,
  boardVisit,
  customerRecord,
  boardTeam,
  boardUser,
  visitList,
  fetchCanBindAudiosApi,
  fetchVisitAddNext,
  visitDetailInfo,
  cardDetailInfo,
  cardFlowList,
  labelDetail,
  visitScoreCardInfo,
  visitScoreSellingPointReach,
)
