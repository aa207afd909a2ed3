import type { Customer } from './customers'
import { labelHitsOf } from '../models/models'
import { answerOf, profileFields } from './customerFields'
import { recordingIdsBy } from './customerVisits'

/** The names of the talk points that a customer touched when speaking about themselves. */
function namedIn(customer: Customer): string {
  const spoken = recordingIdsBy(customer).flatMap(labelHitsOf)
  return [...new Set(spoken.map(({ speechName }) => speechName))].join(',')
}

/** What each system knows about a field of the portrait. */
export function sourcesOf(customer: Customer, fieldId: string): { tagValue: string, trace: string }[] {
  const field = profileFields.find(({ id }) => id === fieldId)
  const savedAnswer = field && customer.dizevId ? answerOf(customer, field) : ''
  const heard = field?.key === 'concerns' ? namedIn(customer) : ''
  return [{ tagValue: savedAnswer, trace: 'dizev' }, { tagValue: heard, trace: 'zevovoz' }].filter(({ tagValue }) => tagValue)
}
