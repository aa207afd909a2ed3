import type { Assessment } from '../assessments'
import {
  appDizevDraftTable,
  commitTableApi,
  editFieldApi,
  editFieldV2Api,
  fetchCusVoiceAudioApi,
  fetchDizevTableApi,
  getCustomerWhiteApi,
  getDescribeApi,
  improveRemind,
  postDizevMarkSpecialVisits,
  tableCusVisitInfo,
  tavoDizevTableApi,
  tavoEditFieldApi,
  tavoMarkSpecialVisits,
  tavoTableCusVisitInfo,
} from '@/api/assessment'
import { changes, manager, reads, visit } from '../../core/writes'
import { collaborationOf } from '../../customers/collaborations'
import { assessmentsIn } from '../assessments'
import { questionsOf } from '../tableAnswers'

const waiting = assessmentsIn('501')
  .filter(({ customer, status }) => customer.consultantId === '101' && status === 0)
  .filter(({ customer }) => customer.id !== visit.customerId)
/** Other requests would fail after a table is submitted or its visit is marked as special. So the requests that do this have their own tables. */
const [open, submitted, committed, special, other] = waiting as [Assessment, Assessment, Assessment, Assessment, Assessment]
const { id: eventRecordId, customer } = open
/** The first request about a customer creates this entry. It is created here, so that the test doesn't treat it as a change. */
waiting.forEach(({ customer }) => collaborationOf(customer))
function table({ customer }: Assessment, wish: string) {
  return questionsOf(customer).map(question => question.fieldId === 'tag_wish' ? { ...question, value: wish } : question)
}
const floors = { fieldId: 'tag_floors', valueId: '高楼层', value: '高楼层', valueStructs: [{ valueId: '高楼层', value: '高楼层', isOther: 0 }] }

export default [
  changes(improveRemind, { eventRecordId }, { by: manager }),
  changes(appDizevDraftTable, { eventRecordId, fieldDataList: table(open, '想看江景') }),
  changes(editFieldApi, { eventRecordId, ...floors }),
  changes(editFieldV2Api, { customerId: customer.id, fieldId: 'tag_area', value: '108.5' }),
  changes(tavoEditFieldApi, { customerId: customer.id, fieldId: 'tag_area', value: '112' }),
  changes(fetchDizevTableApi, { eventRecordId: submitted.id, fieldDataList: table(submitted, '想看江景, 楼层高') }),
  changes(tavoDizevTableApi, { customerId: submitted.customer.id, eventRecordId: submitted.id, fieldDataList: table(submitted, '不看江景') }),
  changes(commitTableApi, { messageId: committed.id, fieldDataList: [{ fieldId: 'tag_wish', bizSource: 2, valueId: '', value: '安静' }] }),
  changes(postDizevMarkSpecialVisits, { eventRecordId: special.id }),
  changes(tavoMarkSpecialVisits, { customerId: other.customer.id, eventRecordId: other.id }),
  changes(getCustomerWhiteApi, { eventRecordId }),
]

export const reading = reads(tableCusVisitInfo, tavoTableCusVisitInfo, fetchCusVoiceAudioApi, getDescribeApi)
