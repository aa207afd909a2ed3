import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { Comparison } from '@/api/assessmentMeeting'
import { average } from '../analytics/measures'
import { visitsBy } from '../customers/customerVisits'
import { scoreOfCustomer, scoreOfVisit } from '../customers/serviceScores'
import { demandRate, executionRate, interactionRate, isHeard } from '../visits/visitFacts'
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
 * Compares these visits with all others of the project; nothing if none of them has a transcript.
 * The score is passed in, because a customer's score isn't the average of the visits' scores.
 */
function compare(own: Visit[], ownScore: number): Comparison[] {
  const heard = own.filter(isHeard)
  if (!heard.length)
    return []
  const others = visits.filter(visit => visit.estateId === heard[0]!.estateId && isHeard(visit) && !heard.includes(visit))
  return Object.entries(figures).map(([type, figure]) => {
    const scoringType = Number(type)
    const score = scoringType === SCORE ? ownScore : Math.round(average(heard.map(figure)))
    const usual = average(others.map(figure))
    const difference = usual ? Math.round(100 * (score - usual) / usual) : 0
    return { scoringType, score, compareDiff: Math.abs(difference) || null, rise: difference ? difference > 0 : null }
  })
}

export const comparisonOf = (visit: Visit) => compare([visit], scoreOfVisit(visit))
export function overviewOf(customer: Customer): Comparison[] {
  const own = visitsBy(customer)
  return [
    { scoringType: 1, score: own.length, compareDiff: customer.deal, rise: null },
    { scoringType: 2, score: customer.aiIntent, compareDiff: customer.intent, rise: null },
    ...compare(own, scoreOfCustomer(customer)),
  ]
}
