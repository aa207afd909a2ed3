import type { Me } from '../account/sessions'
import type { Measure } from './measures'
import type { MonthReport } from '@/api/analytics'
import { addDays, addMonths, monthOf, periodOfDays, toDay } from '@/utils/day'
import { projectOf } from '../account/organization'
import { modelsOf, NEEDS, pointsOf, SALES, sellingPointsOf } from '../models/models'
import { consultantOf, figuresOf } from './figures'
import {
  coverage,
  executionOf,
  measured,
  percent,
  perConsultant,
  pointRates,
  rank,
  resistanceOf,
  riskHits,
  risksOf,
  spread,
} from './measures'

/** If one of the two months has no value, the report shows no change. */
function trendOf(now: number | null, former: number | null) {
  if (now === null || former === null)
    return { trend: 'gt', rate: 0 }
  return { trend: now >= former ? 'gt' : 'lt', rate: percent(Math.abs(now - former), former) }
}
/** The talk points of the project's first model of this kind, by which its visits are measured. */
const points = (estateId: string, category: number) => pointsOf(modelsOf(projectOf(estateId)!.tenantId, category)[0]!.id)

function monthIn(me: Me, from: string, to: string) {
  const { estateId } = me
  const figures = figuresOf(estateId, { me, ...periodOfDays([from, to]) })
  const { visits, customers } = figures
  const again = new Set(visits.filter(({ order, special }) => order > 1 && !special).map(({ customerId }) => customerId))
  const share = (some: number) => customers.length ? percent(some, customers.length) : null
  return {
    figures,
    dealRate: share(customers.filter(({ deal }) => deal >= 2).length),
    visitTotal: visits.length,
    dayVisit: visits.length / Number(to.slice(-2)),
    againVisitRate: share(again.size),
    saleRate: executionOf(figures, points(estateId, SALES)),
    demandRate: executionOf(figures, points(estateId, NEEDS)),
  }
}

/** Compares the month of yesterday with the month before. */
export function monthReport(me: Me): MonthReport {
  const { estateId } = me
  const yesterday = addDays(toDay(), -1)
  const now = monthIn(me, monthOf(yesterday)[0], yesterday)
  const former = monthIn(me, ...monthOf(addMonths(yesterday, -1)))
  const { figures, figures: { customers, visits } } = now
  const [day, again] = [trendOf(now.dayVisit, former.dayVisit), trendOf(now.againVisitRate, former.againVisitRate)]
  const topThree = (measure: Measure, order: string) => {
    const ranked = measured(rank(perConsultant(estateId, figures, measure), order))
    return ranked.slice(0, 3).map(({ userName, rate }) => ({ userName, rate }))
  }
  const talk = (key: 'saleRate' | 'demandRate', category: number) => {
    const { trend, rate: yoyRate } = trendOf(now[key], former[key])
    const variance = spread(estateId, figures, own => executionOf(own, points(estateId, category)))
    return { rate: now[key] ?? 0, yoyRate, trend, variance }
  }
  const differing = customers.filter(({ intent, aiIntent }) => intent !== aiIntent)
  const judges = [...figures.by(consultantOf).values()].filter(own => own.customers.length)
  const doubted = judges.filter(own => own.customers.some(customer => differing.includes(customer))).length
  const special = visits.flatMap(({ special }) => special ?? [])
  const valid = special.filter(({ valid }) => valid).length
  return {
    business: {
      deal: { dealRate: now.dealRate ?? 0, ...trendOf(now.dealRate, former.dealRate) },
      visit: {
        visitTotal: now.visitTotal,
        dayVisit: Math.round(now.dayVisit * 10) / 10,
        dayTrend: day.trend,
        dayRate: day.rate,
        againVisitRate: now.againVisitRate ?? 0,
        againTrend: again.trend,
        againRate: again.rate,
      },
    },
    customerManager: {
      pointList: resistanceOf(figures).slice(0, 3).map(({ className, rate }) => ({ pointName: className, rate })),
      intent: {
        aiIntent: customers.length,
        checkIntentEq: judges.length - doubted,
        differenceIntentEq: doubted,
        rate: percent(differing.length, customers.length),
      },
    },
    teamManager: {
      tallCoverRateList: topThree(coverage.audio, 'best'),
      lowCoverRateList: topThree(coverage.audio, 'worst'),
      tallPerfectRateList: topThree(coverage.dizev, 'best'),
      lowPerfectRateList: topThree(coverage.dizev, 'worst'),
    },
    saleManager: {
      saleRate: talk('saleRate', SALES),
      demandRate: talk('demandRate', NEEDS),
      sellPointList: pointRates(figures, sellingPointsOf(projectOf(estateId)!.tenantId), 'worst').slice(0, 3),
    },
    riskManager: {
      riskStat: {
        allRisk: riskHits(figures).length,
        effectiveRisk: riskHits(figures, 'effective').length,
        invalidRisk: riskHits(figures, 'review').length,
      },
      riskRank: risksOf(figures).slice(0, 3),
      specialVisitStat: { num: special.length, effectiveVisit: valid, invalidVisit: special.length - valid },
    },
  }
}
