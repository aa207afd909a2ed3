import type { Assessment } from '../assessments'
import { appDizevDraftTable, commitTableApi, editFieldApi, editFieldV2Api, fetchCusVoiceAudioApi, fetchDizevTableApi, getCustomerWhiteApi, getDescribeApi, improveRemind, postDizevMarkSpecialVisits, tableCusVisitInfo, tavoDizevTableApi, tavoEditFieldApi, tavoMarkSpecialVisits, tavoTableCusVisitInfo } from '@/api/assessment'
import { changes, manager, reads } from '../../core/writes'
import { collaborationOf } from '../../customers/collaborations'
import { assessmentsIn } from '../assessments'
import { questionsOf } from '../tableAnswers'

const waiting = assessmentsIn('501').filter(({ customer, status }) => customer.consultantId === '101' && status === 0)
const [{ id: eventRecordId, customer }, other] = waiting as [Assessment, Assessment]
/** The first request about a customer creates this entry. Created here, it isn't taken for something that a request has changed. */
;[customer, other.customer].forEach(collaborationOf)
function table(wish: string) {
  return questionsOf(customer).map(question => question.fieldId === 'tag_wish' ? { ...question, value: wish } : question)
}
const floors = { fieldId: 'tag_floors', valueId: '高楼层', value: '高楼层', valueStructs: [{ valueId: '高楼层', value: '高楼层', isOther: 0 }] }

export default [
  changes(improveRemind, { eventRecordId }, { by: manager }),
  changes(appDizevDraftTable, { eventRecordId, fieldDataList: table('想看江景') }),
  changes(editFieldApi, { eventRecordId, ...floors }),
  changes(editFieldV2Api, { customerId: customer.id, fieldId: 'tag_area', value: '108.5' }),
  changes(tavoEditFieldApi, { customerId: customer.id, fieldId: 'tag_area', value: '112' }),
  changes(fetchDizevTableApi, { eventRecordId, fieldDataList: table('想看江景, 楼层高') }),
  changes(tavoDizevTableApi, { customerId: customer.id, eventRecordId, fieldDataList: table('不看江景') }),
  changes(commitTableApi, { messageId: other.id, fieldDataList: [{ fieldId: 'tag_wish', bizSource: 2, valueId: '', value: '安静' }] }),
  changes(postDizevMarkSpecialVisits, { eventRecordId: other.id }),
  changes(tavoMarkSpecialVisits, { customerId: customer.id, eventRecordId }),
  changes(getCustomerWhiteApi, { eventRecordId }),
]

export const reading = reads(tableCusVisitInfo, tavoTableCusVisitInfo, fetchCusVoiceAudioApi, getDescribeApi)
