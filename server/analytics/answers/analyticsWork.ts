import type { Me } from '../../account/sessions'
import type { Figures } from '../figures'
import type { Measure, Ranked } from '../measures'
import type { StatQuery, UsageFigures } from '@/api/analytics'
import { dataJobPerformance, dataUsageData, workQualityStat, workQualityuserStat } from '@/api/analytics'
import { getDisplayTeamApi, getDisplayTimeApi, getDisplayUserApi, getQualityTeamApi, getQualityTimeApi, geUseTeamApi, geUseTimeApi, geUseUserApi } from '@/api/analyticsDetail'
import { answerFigures as answer } from '../answerFigures'
import { perPeriod, perTeam } from '../breakdown'
import { figuresOf, settings } from '../figures'
import {
  asRate,
  averageMinutes,
  BENCHMARKS,
  consultantsNow,
  coverage,
  managersIn,
  perConsultant,
  rank,
  scoreOf,
  spread,
  usageOf,
} from '../measures'

/** The consultants of the project, or of one team, in the order that the settings ask for. */
function ranked(query: StatQuery & { teamId?: string }, me: Me, measure: Measure): Ranked[] {
  const people = perConsultant(me.estateId, figuresOf(me.estateId, query), measure, { ...query, me })
  return rank(people, settings(query).dimension)
}

// ── Performance ─────────────────────────────────────────────────────────────

function rates(estateId: string, figures: Figures) {
  const rateOf = (measure: Measure) => ({ rate: measure(figures), variance: spread(estateId, figures, measure) })
  return { audioRate: rateOf(coverage.audio), dizevRate: rateOf(coverage.dizev) }
}
const coverageOf = ({ rate }: { rate: string }) => rate === 'dizev' ? coverage.dizev : coverage.audio

answer(dataJobPerformance, (query, me) => {
  const people = (measure: Measure) => ranked(query, me, measure).map(asRate)
  return {
    ...rates(me.estateId, figuresOf(me.estateId, query)),
    userAudioRates: people(coverage.audio),
    userDizevRates: people(coverage.dizev),
  }
})
answer(getDisplayTeamApi, (query, { estateId }) => ({
  teamRates: perTeam(estateId, figuresOf(estateId, query), own => rates(estateId, own)),
}))
answer(getDisplayTimeApi, (query, { estateId }) => perPeriod(estateId, query, own => ({ value: coverageOf(query)(own) })))
answer(getDisplayUserApi, (query, me) => ({ ranks: ranked(query, me, coverageOf(query)) }))

// ── Quality, by visits or by customers ──────────────────────────────────────

function qualityOf(query: StatQuery): Record<'score' | 'minutes', Measure> {
  const { statDimension } = settings(query)
  return { score: figures => scoreOf(figures, statDimension), minutes: figures => averageMinutes(figures, statDimension) }
}
function quality(estateId: string, query: StatQuery, figures: Figures) {
  const { score, minutes } = qualityOf(query)
  return {
    serviceScore: { statisticData: score(figures), variance: spread(estateId, figures, score) },
    visitTimer: { statisticData: minutes(figures), variance: BENCHMARKS.minutes },
  }
}

answer(workQualityStat, (query, { estateId }) => quality(estateId, query, figuresOf(estateId, query)))
answer(getQualityTeamApi, (query, { estateId }) => {
  const teams = perTeam(estateId, figuresOf(estateId, query), own => quality(estateId, query, own))
  return {
    serviceScoreList: teams.map(({ serviceScore, visitTimer, ...team }) => ({ ...team, ...serviceScore })),
    visitTimer: teams.map(({ serviceScore, visitTimer, ...team }) => ({ ...team, ...visitTimer })),
  }
})
answer(getQualityTimeApi, (query, { estateId }) => {
  const { score, minutes } = qualityOf(query)
  return perPeriod(estateId, query, own => ({ serviceScoreRate: score(own), visiTimerRate: minutes(own) }))
})
const asStatistic = ({ value: statisticData, ...person }: Ranked) => ({ ...person, statisticData })
answer(workQualityuserStat, (query, me) => {
  const { score, minutes } = qualityOf(query)
  const people = (measure: Measure) => ranked(query, me, measure).map(asStatistic)
  return { serviceScoreList: people(score), visitTimerList: people(minutes) }
})

// ── Usage ───────────────────────────────────────────────────────────────────

const usageFields: Record<string, keyof UsageFigures> = {
  daily_time_avg: 'usage',
  review_audio: 'review',
  learning_times: 'learn',
  share_audio: 'share',
  customer_comment: 'cusComment',
  audio_comment: 'audioComment',
}
const usageValueOf = (usage: UsageFigures, { usageDataType }: { usageDataType: string }) => Math.abs(usage[usageFields[usageDataType] ?? 'usage'])
/** The managers or the consultants, depending on the card's settings. */
function usersIn(query: StatQuery & { teamId?: string }, me: Me) {
  const isAboutManagers = settings(query).dimension === 'manage'
  return isAboutManagers ? managersIn(me.estateId, me) : consultantsNow(me.estateId, query.teamId, me)
}

answer(dataUsageData, (query, me) => ({
  user: usageOf(me.estateId, consultantsNow(me.estateId, '', me), query),
  manager: usageOf(me.estateId, managersIn(me.estateId, me), query),
}))
answer(geUseTeamApi, (query, me) => ({
  teams: perTeam(me.estateId, figuresOf(me.estateId, query), (_, { teamId }) => {
    const { usage, review, learn } = usageOf(me.estateId, consultantsNow(me.estateId, teamId, me), query)
    return { dailyTimeAvg: usage, reviewAudio: review, learningTimes: learn }
  }),
}))
answer(geUseTimeApi, (query, me) => {
  const people = usersIn(query, me)
  return perPeriod(me.estateId, query, (_, period) => ({ value: usageValueOf(usageOf(me.estateId, people, period), query) }))
})
answer(geUseUserApi, (query, me) => {
  const people = usersIn(query, me).map(person => ({ ...person, value: usageValueOf(usageOf(me.estateId, [person], query), query) }))
  return { ranks: rank(people) }
})
