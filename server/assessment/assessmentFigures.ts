import type { Customer } from '../customers/customers'
import type { Assessment } from './assessments'
import { collaborationOf } from '../customers/collaborations'
import { comments } from '../customers/comments'
import { profileFields } from '../customers/customerFields'
import { viewMsOf } from '../visits/pageViews'
import { wholePercent } from '../visits/visitFacts'
import { countTableViews, drafts } from './assessments'
import { meetingsOn } from './meetings'
import { findEvidence } from './recalls'
import { askedFieldIds, questionsOf } from './tableAnswers'

/** How much of the table is answered, in percent. */
export function completionOf({ id, customer, status }: Assessment): number {
  if (status === 1)
    return 100
  const typed = drafts.get(id) ?? []
  const questions = questionsOf(customer).map(question => ({ ...question, ...typed.find(({ fieldId }) => fieldId === question.fieldId) }))
  const askedIds = askedFieldIds(questions)
  const askedQuestions = questions.filter(({ fieldId }) => askedIds.includes(fieldId))
  // Only a table that the consultant has submitted is complete.
  return Math.min(99, wholePercent(askedQuestions.filter(({ value }) => value).length, askedQuestions.length))
}

/** How often colleagues dealt with a customer: their views of the customer and the tables, their comments and their meetings. */
export function countCollaborations(customer: Customer): number {
  const written = comments.filter(({ customerId }) => customerId === customer.id)
  const viewCount = [...collaborationOf(customer).views.inside.values()].reduce((sum, count) => sum + count, 0)
  return viewCount + countTableViews(customer) + written.length + meetingsOn(customer).length
}

/** How many of the required answers the recordings contain, in percent. */
export function modelAnswerRate(assessment: Assessment): number {
  const required = profileFields.filter(({ required }) => required)
  return wholePercent(required.filter(field => findEvidence(assessment, field)).length, required.length)
}

/** How long users dealt with a customer: in meetings, on the customer's page and with the recordings. */
export function minutesSpentOn(customer: Customer): number {
  const secondsMet = meetingsOn(customer).reduce((sum, { seconds }) => sum + seconds, 0)
  return Math.round((secondsMet + viewMsOf(customer.id) / 1000) / 60)
}
