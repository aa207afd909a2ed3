import type { Me } from '../../account/sessions'
import { updateCusAvatar } from '@/api/account'
import { authorizedList, fetchDealStatusWhiteApi, fetchUpdateDealStatusApi, fetchVisitDetailApi, fetchVisitMajorSalesApi, fetchVisitMinorSalesApi, fetchVisitSpecialApi } from '@/api/visit'
import { isTrue } from '@/utils/flag'
import { isManager } from '../../account/people'
import { allConsultantsOf } from '../../account/teams'
import { uploads, uploadUrl } from '../../core/files'
import { answer, refuse } from '../../core/http'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerOf } from '../../customers/customers'
import { inHundredths, scoreOfVisit } from '../../customers/serviceScores'
import { modelOf } from '../../models/models'
import { askApproval, isApprovalPending } from '../approvals'
import { cards } from '../visitCards'
import { analysisState, recordingsOf } from '../visitFacts'
import { audioRecord, consultant, visitFor, visitsSharingRecording } from '../visitRecords'
import { isRecorded, lengthOf, visits } from '../visits'

/** The state of an analysis under way. */
const RUNNING = 1

answer(fetchVisitDetailApi, ({ id }, me) => {
  const visit = visitFor(me, id)
  const customer = customerOf(visit.customerId)!
  const mayEdit = isManager(me) || visit.userId === me.userId
  const analyzeStatus = analysisState(visit)
  const judgedBy = isRecorded(visit) ? visit.modelIds : []
  return {
    visit: {
      id,
      visitTime: formatTimestamp(visit.startTime),
      visitTimer: lengthOf(visit),
      cusStatus: 30 + Math.min(visit.order, 5),
      visitSpecial: Number(Boolean(visit.special)),
      specialReason: visit.special?.specialReason,
      sourceTypeText: visit.thirdId ? '案场系统' : '自建',
      thirdVisitId: visit.thirdId,
      otherVisitCount: visitsSharingRecording(visit).length,
      majorSaleUser: consultant(visit.userId),
      minorSaleUsers: visit.assistantIds.map(consultant),
      analyzeStatus,
      serviceScore: inHundredths(scoreOfVisit(visit)),
    },
    customer: {
      id: customer.zeVovozId ?? customer.id,
      name: customer.name,
      phone: maskedPhone(customer.phone),
      gender: customer.gender,
      avatar: customer.avatar,
      intentLevelAi: customer.aiIntent,
      hasDeal: customer.deal,
      ownerConsultant: consultant(customer.consultantId),
    },
    models: judgedBy.map(id => ({
      id,
      modelName: modelOf(id)!.modelName,
      versionNoText: '',
      taskStatus: analyzeStatus < 0 ? -1 : 2,
    })),
    audios: recordingsOf(visit).map(recording => audioRecord(recording, id)),
    // While an analysis is running, the old results no longer count, and the new ones aren't there yet.
    cards: isRecorded(visit) && analyzeStatus !== RUNNING ? cards : [],
    canEditMajorSale: mayEdit,
    canEditMinorSales: mayEdit,
  }
})

answer(authorizedList, (_, me) => (isManager(me) ? allConsultantsOf(me.estateId) : [me]).map(({ userId }) => ({ userId })))

// ── Changes ─────────────────────────────────────────────────────────────────

/** Both functions of the app that mark a visit call this path. A consultant needs approval to mark a visit as invalid. */
answer(fetchVisitSpecialApi, (input, me) => {
  const { visitId, visitSpecial, visitType, visitLabel, specialReason } = input as typeof input & Partial<Record<'visitType' | 'visitLabel', string>>
  const visit = visitFor(me, visitId)
  if (isApprovalPending(visit))
    refuse('来访单正在审批中', 'APPROVAL-100000')
  if (!isTrue(visitSpecial)) {
    delete visit.special
    return null
  }
  const special = { visitLabel: visitLabel!, specialReason, valid: visitType === '1' }
  if (!special.valid && !isManager(me)) {
    askApproval(visit, me.userId, special)
    return 1
  }
  visit.special = special
  return null
})

function visitToEdit(me: Me, visitId: string) {
  const visit = visitFor(me, visitId)
  return isManager(me) || visit.userId === me.userId ? visit : refuse('没有修改接待销售的权限')
}

const mayReceive = ({ estateId }: Me, id: string) => allConsultantsOf(estateId).some(({ userId }) => userId === id)

answer(fetchVisitMajorSalesApi, ({ visitId, majorSaleUserId }, me) => {
  const visit = visitToEdit(me, visitId)
  if (visit.assistantIds.includes(majorSaleUserId) || !mayReceive(me, majorSaleUserId))
    refuse('该顾问不能作为主销')
  visit.userId = majorSaleUserId
  return null
})

answer(fetchVisitMinorSalesApi, ({ visitId, minorUserIds }, me) => {
  const visit = visitToEdit(me, visitId)
  if (minorUserIds.includes(visit.userId) || !minorUserIds.every(id => mayReceive(me, id)))
    refuse('该顾问不能作为辅销')
  visit.assistantIds = minorUserIds
  return null
})

answer(fetchDealStatusWhiteApi, (_, me) => isManager(me))
answer(fetchUpdateDealStatusApi, ({ customerId, dealStatus }, me) => {
  const customer = customerOf(customerId)
  if (!customer || !isManager(me) || !visits.some(visit => visit.customerId === customer.id && visitFor(me, visit.id)))
    refuse('没有修改成交状态的权限')
  customer.deal = dealStatus as typeof customer.deal
  return null
})

answer(updateCusAvatar, ({ avatar, visitId }, me) => {
  const customer = customerOf(visitFor(me, visitId).customerId)!
  if (!uploads.has(avatar))
    refuse('图片不存在')
  customer.avatar = { url: uploadUrl(avatar) }
  return null
})
