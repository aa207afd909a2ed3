import type { Me } from '../../account/sessions'
import type { Who } from '../breakdown'
import type { Figures, Stage } from '../figures'
import type { CardConfig, Person, StatQuery } from '@/api/analytics'
import type { Counted, OfBand, OfLevel, OfStage, OfTeam, OfVisits, SeriesQuery } from '@/api/analyticsDetail'
import { avgStat, dataVisit, dealCard, intentCard, visitTimerStat } from '@/api/analytics'
import {
  getDealApi,
  getDealTeamApi,
  getDealTimeApi,
  getDealUserApi,
  getIntentLevelApi,
  getIntentTeamApi,
  getIntentTimeApi,
  getIntentUserApi,
  getTimeTeamApi,
  getTimeTimeApi,
  getTimeUserApi,
  getVisitTeamApi,
  getVisitTimeApi,
  getVisitUserApi,
} from '@/api/analyticsDetail'
import { dealStatusEnum } from '@/utils/labels/customer'
import { formatTimestamp } from '../../core/texts'
import { visits } from '../../visits/visits'
import { answerFigures as answer } from '../answerFigures'
import { ofTeam, ownerOf, perPeriod, perTeam } from '../breakdown'
import { consultantOf, figuresOf, settings } from '../figures'
import {
  averageMinutes,
  BENCHMARKS,
  countInBand,
  countWithDeal,
  countWithLevel,
  growth,
  minutesBy,
  percent,
  perConsultant,
  rank,
  toPreviousPeriod,
  visitNumbers,
} from '../measures'

/** What a card and the page behind it count. */
interface Count {
  of: (figures: Figures) => number
  /** In the chart over time, each period's count is shown as a share of this number. */
  outOf: (figures: Figures) => number
  who: Who
}

const share = (count: number, total: number): Counted => ({ count, rate: percent(count, total) })

/** Splits a count. For teams and consultants, `rate` is their share of the whole count; for periods, it is the share of `outOf`. */
function splits(query: StatQuery, me: Me, { of, outOf, who }: Count) {
  const { estateId } = me
  return {
    teams: () => {
      const figures = figuresOf(estateId, query)
      return perTeam(estateId, figures, own => share(of(own), of(figures)), who)
    },
    periods: (seriesQuery: StatQuery & SeriesQuery) => perPeriod(estateId, seriesQuery, own => share(of(own), outOf(own)), who),
    people: (teamQuery: OfTeam) => {
      const figures = ofTeam(figuresOf(estateId, query), teamQuery.teamId, who)
      const ranked = rank(perConsultant(estateId, figures, of, { ...teamQuery, who, me }))
      return ranked.map(({ value, ...person }) => ({ ...person, ...share(value ?? 0, of(figures)) }))
    },
  }
}

const countCustomers = ({ customers }: Figures) => customers.length

// ── Visits ──────────────────────────────────────────────────────────────────

const numbers = { first: 'firstVisit', second: 'secondVisit', third_more: 'manyVisit', special: 'specialVisit' } as const
/** The stages in the card's settings only choose which numbers it shows, so they must not filter the visits. */
const anyStage = <Query extends StatQuery>(query: Query) => ({ ...query, config: '' })

answer(dataVisit, (query, { estateId }) => {
  const { dimension } = settings(query)
  const current = visitNumbers(figuresOf(estateId, anyStage(query)), dimension)
  const former = visitNumbers(figuresOf(estateId, toPreviousPeriod(anyStage(query))), dimension).totalVisit
  const newest = visits.find(visit => visit.estateId === estateId)
  return {
    visitNumberDTO: { ...current, totalVisitMoM: growth(current.totalVisit, former) },
    lastSyncType: newest?.thirdId ? 1 : 0,
    lastSyncTime: newest ? formatTimestamp(newest.startTime).slice(0, 16) : '',
  }
})

function visitSplits(query: StatQuery & OfVisits, me: Me) {
  const { dimension } = settings(query)
  const of = (figures: Figures) => visitNumbers(figures, dimension)[numbers[query.visitType as Stage] ?? 'totalVisit']
  return splits(anyStage(query), me, { of, outOf: of, who: dimension === 'customer_num' ? ownerOf : consultantOf })
}
const asValue = <Row extends Counted>({ count: value, rate, ...row }: Row) => ({ ...row, value })
answer(getVisitTeamApi, (query, me) => ({ teams: visitSplits(query, me).teams().map(asValue) }))
answer(getVisitTimeApi, (query, me) => {
  const { content, ...series } = visitSplits(query, me).periods(anyStage(query))
  return { ...series, content: content.map(asValue) }
})
answer(getVisitUserApi, (query, me) => ({ ranks: visitSplits(query, me).people(query).map(asValue) }))

// ── Reception time ──────────────────────────────────────────────────────────

answer(visitTimerStat, (query, { estateId }) => {
  const { intervals = [], dimension } = settings(query)
  const minutes = minutesBy(figuresOf(estateId, query), dimension)
  return intervals.map((band) => {
    const { count: visitNum, rate: visitRate } = share(countInBand(minutes, band), minutes.length)
    return { start: Number(band.start), end: Number(band.end), visitNum, visitRate }
  })
})
answer(avgStat, (query, { estateId }) => ({
  avgVisitTimer: averageMinutes(figuresOf(estateId, query), settings(query).dimension),
  variance: BENCHMARKS.minutes,
}))

function timeSplits(query: StatQuery & OfBand, me: Me) {
  const { dimension } = settings(query)
  return splits(query, me, {
    of: figures => countInBand(minutesBy(figures, dimension), query),
    outOf: figures => minutesBy(figures, dimension).length,
    who: dimension === 'customer' ? ownerOf : consultantOf,
  })
}
const asVisitNumber = <Row extends Counted>({ count: visitNum, rate: visitRate, ...row }: Row) => ({ ...row, visitNum, visitRate })
answer(getTimeTeamApi, (query, me) => timeSplits(query, me).teams().map(asVisitNumber))
answer(getTimeTimeApi, (query, me) => {
  const { content, ...series } = timeSplits(query, me).periods(query)
  return { ...series, content: content.map(asVisitNumber) }
})
answer(getTimeUserApi, (query, me) => timeSplits(query, me).people(query).map(asVisitNumber))

// ── Intent and deals ────────────────────────────────────────────────────────

const levels = [...'ABCDE']

function intentLevels(query: StatQuery, { estateId }: Me, shown: string[]) {
  const figures = figuresOf(estateId, query)
  const { dimension } = settings(query)
  const total = countCustomers(figures)
  return shown.map(intentLevel => ({ intentLevel, ...share(countWithLevel(figures, intentLevel, dimension), total), total }))
}
answer(intentCard, (query, me) => {
  const shown = [...settings(query).intentLevels ?? levels].sort()
  return { intentLevels: intentLevels(query, me, shown).map(level => ({ ...level, id: level.intentLevel })) }
})
answer(getIntentLevelApi, (query, me) => ({ intentLevels: intentLevels(query, me, levels) }))

function intentSplits(query: StatQuery & OfLevel, me: Me) {
  const { dimension } = settings(query)
  const of = (figures: Figures) => countWithLevel(figures, query.intentLevel, dimension)
  return splits(query, me, { of, outOf: countCustomers, who: ownerOf })
}
const withUserAvatar = ({ avatar: userAvatar, ...person }: Person & Counted) => ({ ...person, userAvatar })
answer(getIntentTeamApi, (query, me) => ({ teams: intentSplits(query, me).teams() }))
answer(getIntentTimeApi, (query, me) => intentSplits(query, me).periods(query))
answer(getIntentUserApi, (query, me) => ({ consultants: intentSplits(query, me).people(query).map(withUserAvatar) }))

function deals(query: StatQuery, { estateId }: Me, stages: CardConfig['dealStatus'] = [1, 2, 3]) {
  const figures = figuresOf(estateId, query)
  const total = countCustomers(figures)
  return {
    deal: share(countWithDeal(figures), total),
    deals: [...stages].sort().map(deal => ({
      id: String(deal),
      deal,
      dealText: dealStatusEnum[deal] ?? '',
      ...share(countWithDeal(figures, [deal]), total),
      total,
    })),
  }
}
answer(dealCard, (query, me) => deals(query, me, settings(query).dealStatus))
answer(getDealApi, (query, me) => deals(query, me))

function dealSplits(query: StatQuery & OfStage, me: Me) {
  const stages = query.dealStatus?.map(Number)
  return splits(query, me, { of: figures => countWithDeal(figures, stages), outOf: countCustomers, who: ownerOf })
}
answer(getDealTeamApi, (query, me) => ({ teams: dealSplits(query, me).teams() }))
answer(getDealTimeApi, (query, me) => dealSplits(query, me).periods(query))
answer(getDealUserApi, (query, me) => ({ consultants: dealSplits(query, me).people(query).map(withUserAvatar) }))
