import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { Comparison } from '@/api/assessmentMeeting'
import { average } from '../analytics/measures'
import { visitsBy } from '../customers/customerVisits'
import { scoreOfCustomer, scoreOfVisit } from '../customers/serviceScores'
import { demandRate, executionRate, hasTranscript, interactionRate } from '../visits/visitFacts'
import { minutesOf, visits } from '../visits/visits'

const SCORE = 3
/** What is compared, by its scoring type. */
const figures: Record<number, (visit: Visit) => number> = {
  [SCORE]: scoreOfVisit,
  4: executionRate,
  5: demandRate,
  6: minutesOf,
  7: interactionRate,
}

/**
 * Compares these visits with all others of the project. Returns an empty list if they have no transcript.
 * The score is passed in, because a customer's score isn't the average of the visits' scores.
 */
function compare(ownVisits: Visit[], ownScore: number): Comparison[] {
  const transcribed = ownVisits.filter(hasTranscript)
  if (!transcribed.length)
    return []
  const others = visits.filter(visit => visit.estateId === transcribed[0]!.estateId && hasTranscript(visit) && !transcribed.includes(visit))
  return Object.entries(figures).map(([type, figure]) => {
    const scoringType = Number(type)
    const score = scoringType === SCORE ? ownScore : Math.round(average(transcribed.map(figure)))
    const usual = average(others.map(figure))
    const difference = usual ? Math.round(100 * (score - usual) / usual) : 0
    return { scoringType, score, compareDiff: Math.abs(difference) || null, rise: difference ? difference > 0 : null }
  })
}

export const comparisonOf = (visit: Visit) => compare([visit], scoreOfVisit(visit))
export function overviewOf(customer: Customer): Comparison[] {
  const customerVisits = visitsBy(customer)
  return [
    { scoringType: 1, score: customerVisits.length, compareDiff: customer.deal, rise: null },
    { scoringType: 2, score: customer.aiIntent, compareDiff: customer.intent, rise: null },
    ...compare(customerVisits, scoreOfCustomer(customer)),
  ]
}
