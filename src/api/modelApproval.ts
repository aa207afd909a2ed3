import type { Picture } from './account'
import { service } from './endpoint'
import { services } from './services'

/** A colleague has changed a model, and the change needs an approval. */
export interface ModelApproval {
  approvalSourceUser?: { name?: string, avatar?: Picture }
  modelCategory?: number
  estateName?: string
  modelName?: string
  createTime?: string
  operateContents?: { operateContent: string }[]
  /** 1 and 4 wait for a decision, 2 accepted, 3 rejected. */
  status?: number
}

const { get, whole } = service(services.DEFAULT)
/** The page shows the message itself. */
const quiet = { toast: 'none' } as const

export const modelModelApproval = get<{ modelApprovalId: string }, ModelApproval | null>('/model/model-approval/{modelApprovalId}', { ...quiet, pathValuesOnce: true })
export const modelApprovalReject = whole.post<{ modelApprovalId: string }, null>('/model/approval-reject', quiet)
export const modelApprovalAgree = whole.post<{ modelApprovalId: string }, null>('/model/approval-agree', quiet)
