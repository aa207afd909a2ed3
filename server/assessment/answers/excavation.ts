import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { DugTable } from '@/api/assessmentMeeting'
import { customerDeepExcavation, dizevSopInternetSearch, dizevSopKnowledgeExplore, dizevTagIinternetSearch, dizevTagKnowledgeSearch, fetchDeeplyExploreApi, fetchSOPCompleteTableApi, fetchSOPCompleteTableWithOtherApi, getImUrlApi } from '@/api/assessmentMeeting'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { rowOf } from '../../customers/answers/customer'
import { customerBookOf, customerFor, maySeeCustomer } from '../../customers/customerAccess'
import { profileClasses, profileFields } from '../../customers/customerFields'
import { customerOf } from '../../customers/customers'
import { requireField } from '../assessmentAccess'
import { assessmentBy } from '../assessments'
import { meetingOf, visitToDiscuss } from '../meetings'
import { findEvidence } from '../recalls'
import { answersLike, explainAnswer, isInLibrary, knowledgeOn, pagesOn } from '../searches'
import { askedFieldIds, questionOf, questionsOf } from '../tableAnswers'

const [BY_MODEL] = [2]

function exploreTableOf(customer: Customer): DugTable {
  const visit = visitToDiscuss(customer)
  const assessment = visit && assessmentBy(`e${visit.id}`)
  const askedIds = askedFieldIds(questionsOf(customer))
  return {
    visitId: visit?.id,
    audioIds: visit?.recordingIds,
    classList: profileClasses.map(({ name, fields }) => ({
      className: name,
      fieldList: fields.filter(({ id }) => askedIds.includes(id)).map(field => ({
        ...questionOf(customer, field),
        tags: assessment && findEvidence(assessment, field) ? [BY_MODEL] : [],
        // The model can't analyse a link to what the customer looked at.
        aiAnalysis: Number(field.kind !== 'link'),
        knowledgeSearch: Number(isInLibrary(field)),
        internetSearch: Number(field.filledBy.includes('network')),
      })),
    })),
  }
}
for (const table of [fetchSOPCompleteTableWithOtherApi, fetchSOPCompleteTableApi])
  answer(table, ({ customerId }, me) => exploreTableOf(customerFor(me, customerId)))

function meetingWithCustomer(me: Me, sopId: string) {
  const meeting = meetingOf(sopId) ?? refuse('该盘客记录不存在')
  const customer = customerOf(meeting.customerId)!
  return maySeeCustomer(me, customer) ? { meeting, customer } : refuse('该盘客记录不存在')
}
const fieldCalled = (name: string) => profileFields.find(({ title }) => title === name) ?? refuse('该字段不存在')

answer(fetchDeeplyExploreApi, ({ sopId, tagName }, me) => {
  const assessment = assessmentBy(`e${meetingWithCustomer(me, sopId).meeting.visitId}`)
  return assessment ? explainAnswer(assessment, fieldCalled(tagName)) : ''
})
answer(dizevTagKnowledgeSearch, ({ sopId, fieldId }, me) => {
  const { customer } = meetingWithCustomer(me, sopId)
  return knowledgeOn(requireField(fieldId), customer.estateId)
})
answer(dizevTagIinternetSearch, ({ sopId, fieldId, tagValue }, me) => {
  meetingWithCustomer(me, sopId)
  return pagesOn(requireField(fieldId), tagValue)
})

/** What was said of the customer in the meeting, field by field. */
function topicsOfMeeting(me: Me, sopId: string) {
  const { meeting: { answersByField }, customer } = meetingWithCustomer(me, sopId)
  return { customer, topics: profileFields.flatMap(field => answersByField[field.id] ? [{ field, value: answersByField[field.id]! }] : []) }
}
answer(dizevSopKnowledgeExplore, ({ sopId }, me) => {
  const { customer, topics } = topicsOfMeeting(me, sopId)
  const entries = topics.flatMap(({ field }) => knowledgeOn(field, customer.estateId))
  return entries.filter(({ title }, at) => entries.findIndex(entry => entry.title === title) === at)
})
answer(dizevSopInternetSearch, ({ sopId }, me) => topicsOfMeeting(me, sopId).topics.flatMap(({ field, value }) => pagesOn(field, value)))

answer(customerDeepExcavation, ({ customerId, fieldId, valueStructs, page, size }, me) => {
  const original = customerFor(me, customerId)
  const isLike = answersLike(requireField(fieldId), valueStructs.map(({ value }) => value))
  const alike = customerBookOf(me).filter(customer => customer !== original && isLike(customer))
  return pageOf(alike, { page, size }, customer => rowOf(customer, me))
})

answer(getImUrlApi, ({ customerId }, me) => {
  const { id: tavoId } = customerFor(me, customerId)
  return { action: 'open', target: { url: '/plapp-beta/third/customerTrimDetails/index', p: { tavoId } } }
})
