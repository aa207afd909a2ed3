import type { Me } from '../../account/sessions'
import { approvalInfo, approvalNo, approvalOk } from '@/api/approval'
import { projectName } from '../../account/organization'
import { isManager, personOf } from '../../account/people'
import { answer, refuse } from '../../core/http'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerOf } from '../../customers/customers'
import { approvals, decide } from '../approvals'
import { visitFor } from '../visitRecords'

function approvalFor(me: Me, id: string) {
  const approval = approvals.find(approval => approval.id === id) ?? refuse('该审批不存在')
  const visit = visitFor(me, approval.visitId)
  return isManager(me, visit.estateId) ? { approval, visit } : refuse('没有审批的权限')
}

answer(approvalInfo, ({ approvalId }, me) => {
  const { approval, visit } = approvalFor(me, approvalId)
  const { name, avatar } = personOf(approval.userId)!
  const customer = customerOf(visit.customerId)!
  return {
    approvedName: name,
    approvedAvatar: avatar,
    cusName: customer.name,
    cusPhone: maskedPhone(customer.phone),
    saleNames: [visit.userId, ...visit.assistantIds].map(id => personOf(id)!.name).join('、'),
    visitTime: formatTimestamp(visit.startTime),
    estateName: projectName(visit.estateId),
    reason: approval.special.specialReason,
    btnDisabled: approval.state !== 'waiting',
    approvesState: { waiting: undefined, approved: 10, rejected: 20 }[approval.state],
  }
})

for (const [endpoint, state] of [[approvalOk, 'approved'], [approvalNo, 'rejected']] as const) {
  answer(endpoint, ({ approvalId }, me) => {
    const { approval } = approvalFor(me, approvalId)
    if (approval.state !== 'waiting')
      refuse('该审批已处理')
    decide(approval, state)
    return null
  })
}
