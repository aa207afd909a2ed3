import type { Visit } from './visits'
import { managersOf } from '../account/people'
import { card, openButton, rows } from '../chat/cards'
import { notify } from '../chat/notify'
import { customerOf } from '../customers/customers'
import { visitOf, visits } from './visits'

/** A consultant's request to mark a visit as special. */
export interface Approval {
  id: string
  visitId: string
  userId: string
  special: NonNullable<Visit['special']>
  state: 'waiting' | 'approved' | 'rejected'
}

export const approvals: Approval[] = []

function addApproval({ id: visitId }: Visit, userId: string, special: Approval['special']): Approval {
  const approval: Approval = { id: String(9301 + approvals.length), visitId, userId, special, state: 'waiting' }
  approvals.push(approval)
  return approval
}

/** The chat card that managers receive. */
export function approvalCard({ id: approvalId, visitId, special }: Approval) {
  const { customerId, estateId } = visitOf(visitId)!
  return card(2, '特殊来访待审批', rows({ 来访客户: customerOf(customerId)!.name, 说明: special.specialReason }), [openButton('去审批', '/plapp-aicard/visit-approval/index', { approvalId })], estateId)
}

export const isApprovalPending = ({ id }: Visit) => approvals.some(({ visitId, state }) => visitId === id && state === 'waiting')

/** Asks the managers to approve a special visit. Until they have decided, they aren't asked again, even if the visit is marked on another page. */
export function askApproval(visit: Visit, userId: string, special: Approval['special']): void {
  if (isApprovalPending(visit))
    return
  notify(managersOf(visit.estateId), approvalCard(addApproval(visit, userId, special)))
}

/** Saves a manager's decision, and tells the consultant who asked for it. */
export function decide(approval: Approval, state: 'approved' | 'rejected'): void {
  approval.state = state
  const visit = visitOf(approval.visitId)!
  if (state === 'approved')
    visit.special = approval.special
  const facts = rows({ 来访客户: customerOf(visit.customerId)!.name, 说明: approval.special.specialReason })
  const button = openButton('查看来访单', '/plapp-aicard/visitorDetail/customer', { id: visit.id })
  notify([{ id: approval.userId }], card(2, `特殊来访${state === 'approved' ? '已通过' : '被驳回'}`, facts, [button], visit.estateId))
}

const first = visits.find(({ estateId, userId, special }) => estateId === '501' && userId === '102' && !special)!
addApproval(first, first.userId, { visitLabel: 'competitive_review', specialReason: '竞品踩盘', valid: false })
