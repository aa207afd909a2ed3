import type { Visit } from './visits'
import { visits } from './visits'

/** A consultant asks that a visit be a special one. */
export interface Approval {
  id: string
  visitId: string
  userId: string
  special: NonNullable<Visit['special']>
  state: 'waiting' | 'approved' | 'rejected'
}

export const approvals: Approval[] = []

export function askApproval({ id: visitId }: Visit, userId: string, special: Approval['special']): void {
  approvals.push({ id: String(9301 + approvals.length), visitId, userId, special, state: 'waiting' })
}

const first = visits.find(({ estateId, userId, special }) => estateId === '501' && userId === '102' && !special)!
askApproval(first, first.userId, { visitLabel: 'competitive_review', specialReason: '竞品踩盘', valid: false })
