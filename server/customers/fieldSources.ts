import type { Customer } from './customers'
import { labelHitsOf } from '../models/models'
import { answerOf, profileFields } from './customerFields'
import { recordingIdsBy } from './customerVisits'

/** The talk points about themselves that customers touched, as the recordings system names them. */
function namedIn(customer: Customer): string {
  const spoken = recordingIdsBy(customer).flatMap(labelHitsOf)
  return [...new Set(spoken.map(({ speechName }) => speechName))].join(',')
}

/** What each system has recorded for a field of the portrait. */
export function sourcesOf(customer: Customer, fieldId: string): { tagValue: string, trace: string }[] {
  const field = profileFields.find(({ id }) => id === fieldId)
  const known = field && customer.dizevId ? answerOf(customer, field) : ''
  const heard = field?.key === 'concerns' ? namedIn(customer) : ''
  return [{ tagValue: known, trace: 'dizev' }, { tagValue: heard, trace: 'zevovoz' }].filter(({ tagValue }) => tagValue)
}
