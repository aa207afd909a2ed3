import type { Figures } from '../analytics/figures'
import type { Measure } from '../analytics/measures'
import type { TalkPoint } from '../models/models'
import type { ManagerReport } from './managerReports'
import type { WeeklyReport } from './weeklyReports'
import type { DayRange } from '@/utils/day'
import { addDays, periodOfDays } from '@/utils/day'
import { projectOf } from '../account/organization'
import { figuresOf } from '../analytics/figures'
import { executionOf, measured, perConsultant } from '../analytics/measures'
import { modelsOf, pointsOf } from '../models/models'
import { isRecorded } from '../visits/visits'

/** The visits that a figure of a report counts: all, only first visits, or only later ones. */
const stages = { all: [], first: ['first'], later: ['second', 'third_more'] }
type Stage = keyof typeof stages

/** What a report counts, and what it is compared with. */
export interface Period { estateId: string, now: Figures, former: Figures }

function period(estateId: string, now: DayRange, former: DayRange, stage: Stage): Period {
  const config = JSON.stringify({ visitTypes: stages[stage] })
  const of = (days: DayRange) => figuresOf(estateId, { ...periodOfDays(days), config })
  return { estateId, now: of(now), former: of(former) }
}

const weekBefore = (first: string): DayRange => [addDays(first, -7), addDays(first, -1)]

export function weekIn({ estateId, first, last }: WeeklyReport, stage: Stage = 'all'): Period {
  return period(estateId, [first, last], weekBefore(first), stage)
}
/** One day, compared with the week before it. */
export function dayIn({ estateId, day }: ManagerReport, stage: Stage = 'all'): Period {
  return period(estateId, [day, day], weekBefore(day), stage)
}

/** Special visits need no recording, so they don't count here even if they have one. */
export const recordedIn = ({ now }: Period) => now.visits.filter(visit => !visit.special && isRecorded(visit))

/** How much a figure has changed, without a sign. If there was nothing to measure, now or before, the change is 0. */
function compared(rate: number | null, former: number | null) {
  const change = rate === null || former === null ? 0 : rate - former
  return { rate: rate ?? 0, change: Math.round(Math.abs(change) * 10) / 10, isUp: change >= 0 }
}

export const compare = ({ now, former }: Period, measure: Measure) => compared(measure(now), measure(former))

/** Only consultants who have a value in this period. */
export function compareConsultants({ estateId, now, former }: Period, measure: Measure) {
  const earlier = new Map(perConsultant(estateId, former, measure).map(({ userId, value }) => [userId, value]))
  const consultants = measured(perConsultant(estateId, now, measure))
  return consultants.map(({ userId, rate }) => ({ userId, ...compared(rate, earlier.get(userId) ?? null) }))
}

/** The talk points of the company's first model of this kind, by which it measures its visits. */
export function measuredPoints(estateId: string, category: number): TalkPoint[] {
  const [model] = modelsOf(projectOf(estateId)!.tenantId, category)
  return model ? pointsOf(model.id) : []
}

/** How often each point was told, the rarest first. */
export function pointRatesOf({ estateId, now }: Period, category: number) {
  return measuredPoints(estateId, category).map(point => ({ point, rate: executionOf(now, [point]) ?? 0 })).sort((a, b) => a.rate - b.rate)
}
