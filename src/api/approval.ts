import type { Picture } from './account'
import { service } from './endpoint'
import { services } from './services'

/** A consultant's request to count a visit as a special one. */
export interface VisitApproval {
  approvedName?: string
  approvedAvatar?: Picture
  cusName?: string
  cusPhone?: string
  saleNames?: string
  visitTime?: string
  estateName?: string
  reason?: string
  /** The request has been approved or rejected. */
  btnDisabled?: boolean
  /** 10 approved, 20 rejected. */
  approvesState?: number
}

const { get, whole } = service(services.DEFAULT)

export const approvalInfo = get<{ approvalId: string }, VisitApproval>('/approval/approval-info')
export const approvalOk = whole.get<{ approvalId: string }, null>('/approval/ok')
export const approvalNo = whole.get<{ approvalId: string }, null>('/approval/no')
