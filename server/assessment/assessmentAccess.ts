import type { Me } from '../account/sessions'
import type { Assessment } from './assessments'
import { refuse } from '../core/http'
import { customerFor, maySeeCustomer } from '../customers/customerAccess'
import { profileFields } from '../customers/customerFields'
import { assessmentBy, assessmentsOf, batchOf, mayFill } from './assessments'

export function assessmentFor(me: Me, id: string): Assessment {
  const assessment = assessmentBy(id)
  return assessment && maySeeCustomer(me, assessment.customer) ? assessment : refuse('该盘客表不存在')
}

/** The assessment with this id, or else the customer's newest. */
export function assessmentOfCustomer(me: Me, customerId: string, eventRecordId?: string): Assessment {
  const assessments = assessmentsOf(customerFor(me, customerId))
  return assessments.find(({ id }) => id === eventRecordId) ?? assessments.at(-1) ?? refuse('该客户暂无盘客表')
}

export const assessmentToFill = (me: Me, assessment: Assessment) => mayFill(me, assessment.customer) ? assessment : refuse('没有编辑该盘客表的权限')

export function batchFor(me: Me, messageId: string): Assessment[] {
  return batchOf(messageId, me.estateId).filter(({ customer }) => maySeeCustomer(me, customer))
}

export const requireField = (id: string) => profileFields.find(field => field.id === id) ?? refuse('该字段不存在')
