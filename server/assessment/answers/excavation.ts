import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { DugTable } from '@/api/assessmentMeeting'
import { customerDeepExcavation, dizevSopInternetSearch, dizevSopKnowledgeExplore, dizevTagIinternetSearch, dizevTagKnowledgeSearch, fetchDeeplyExploreApi, fetchSOPCompleteTableApi, fetchSOPCompleteTableWithOtherApi, getImUrlApi } from '@/api/assessmentMeeting'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { rowOf } from '../../customers/answers/customer'
import { bookOf, customerFor, maySeeCustomer } from '../../customers/customerAccess'
import { profileClasses, profileFields } from '../../customers/customerFields'
import { customerOf } from '../../customers/customers'
import { fieldFor } from '../assessmentAccess'
import { assessmentBy } from '../assessments'
import { meetingOf, visitToDiscuss } from '../meetings'
import { heardIn } from '../recalls'
import { answersLike, exploredIn, isInLibrary, knowledgeOn, pagesOn } from '../searches'
import { askedIn, questionOf, questionsOf } from '../tableAnswers'

const [BY_MODEL] = [2]

function tableToDig(customer: Customer): DugTable {
  const visit = visitToDiscuss(customer)
  const event = visit && assessmentBy(`e${visit.id}`)
  const asked = askedIn(questionsOf(customer))
  return {
    visitId: visit?.id,
    audioIds: visit?.recordingIds,
    classList: profileClasses.map(({ name, fields }) => ({
      className: name,
      fieldList: fields.filter(({ id }) => asked.includes(id)).map(field => ({
        ...questionOf(customer, field),
        tags: event && heardIn(event, field) ? [BY_MODEL] : [],
        // What customers looked at is a link: no model reads it.
        aiAnalysis: Number(field.kind !== 'link'),
        knowledgeSearch: Number(isInLibrary(field)),
        internetSearch: Number(field.filledBy.includes('network')),
      })),
    })),
  }
}
for (const table of [fetchSOPCompleteTableWithOtherApi, fetchSOPCompleteTableApi])
  answer(table, ({ customerId }, me) => tableToDig(customerFor(me, customerId)))

function discussed(me: Me, sopId: string) {
  const meeting = meetingOf(sopId) ?? refuse('没有该盘客记录')
  const customer = customerOf(meeting.customerId)!
  return maySeeCustomer(me, customer) ? { meeting, customer } : refuse('没有该盘客记录')
}
const fieldCalled = (name: string) => profileFields.find(({ title }) => title === name) ?? refuse('没有该字段')

answer(fetchDeeplyExploreApi, ({ sopId, tagName }, me) => {
  const event = assessmentBy(`e${discussed(me, sopId).meeting.visitId}`)
  return event ? exploredIn(event, fieldCalled(tagName)) : ''
})
answer(dizevTagKnowledgeSearch, ({ sopId, fieldId }, me) => knowledgeOn(fieldFor(fieldId), discussed(me, sopId).customer.estateId))
answer(dizevTagIinternetSearch, ({ sopId, fieldId, tagValue }, me) => {
  discussed(me, sopId)
  return pagesOn(fieldFor(fieldId), tagValue)
})

/** What was said of the customer in the meeting, field by field. */
function saidIn(me: Me, sopId: string) {
  const { meeting: { said }, customer } = discussed(me, sopId)
  return { customer, topics: profileFields.flatMap(field => said[field.id] ? [{ field, value: said[field.id]! }] : []) }
}
answer(dizevSopKnowledgeExplore, ({ sopId }, me) => {
  const { customer, topics } = saidIn(me, sopId)
  const found = topics.flatMap(({ field }) => knowledgeOn(field, customer.estateId))
  return found.filter(({ title }, at) => found.findIndex(entry => entry.title === title) === at)
})
answer(dizevSopInternetSearch, ({ sopId }, me) => saidIn(me, sopId).topics.flatMap(({ field, value }) => pagesOn(field, value)))

answer(customerDeepExcavation, ({ customerId, fieldId, valueStructs, page, size }, me) => {
  const own = customerFor(me, customerId)
  const isLike = answersLike(fieldFor(fieldId), valueStructs.map(({ value }) => value))
  return pageOf(bookOf(me).filter(customer => customer !== own && isLike(customer)), { page, size }, customer => rowOf(customer, me))
})

answer(getImUrlApi, ({ customerId }, me) => {
  const { id: tavoId } = customerFor(me, customerId)
  return { action: 'open', target: { url: '/plapp-beta/third/customerTrimDetails/index', p: { tavoId } } }
})
