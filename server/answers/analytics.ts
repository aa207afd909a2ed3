/*
 * Answers the requests for statistics cards. A handler reads the card's settings from the query,
 * counts the figures of the project the user is in, hands them to a measure and renames the result
 * to the fields the card expects. Several cards run the same measure twice, over all figures and
 * per consultant, so that the spread stands beside the total. A measure may yield null where it
 * has nothing to go by; the handlers here send 0 for an overall figure and leave out a talk point.
 */
import type { DealStage, IntentLevel } from '../world/customers'
import type { Figures, FiguresQuery } from '../world/figures'
import type { Me } from '../world/sessions'
import type { CardConfig, StatQuery } from '@/api/analytics'
import { avgStat, cardStat, dataJobPerformance, dataResistancePoint, dataUsageData, dataVisit, dealCard, demandStat, hotWordsDimensionList, hotWordsStatList, intentCard, lastSyncTime, needCardStat, needLastSyncTime, pinModelList, portraitInsightCard, projectSaleStat, reportUserStat, rhetoricCardStat, riskAllStat, riskStat, visitStat, visitTimerStat, workQualityStat, workQualityuserStat } from '@/api/analytics'
import { dealStatusEnum } from '@/utils/labels/customer'
import { readJson } from '@/utils/msg'
import { answer } from '../http'
import { answerOf, profileFields } from '../world/customerFields'
import { figuresOf } from '../world/figures'
import { averageMinutes, before, BENCHMARKS, coverage, executionOf, growth, hotWordsOf, lastAnalysis, minutesBy, percent, perConsultant, rank, resistanceOf, risksOf, scoreOf, spread, usageIn, visitNumbers } from '../world/measures'
import { dimensionsOf, modelsOf, NEEDS, pointsOf, SALES } from '../world/models'
import { monthReport } from '../world/monthReport'
import { scripts, scriptSentences } from '../world/scriptCentre'

/**
 * The card's settings travel as JSON text inside the query and are parsed anew at each call.
 */
const settings = ({ config }: { config: string }) => readJson<CardConfig>(config)
/** What the query asks for, in the project that the user is in. */
const counted = (query: FiguresQuery, { estateId }: Me) => figuresOf(estateId, query)

answer(dataVisit, (query, me) => {
  const { dimension } = settings(query)
  // Both counts below start from this one copy, so the two totals differ only by what before()
  // changes and can be compared.
  const all = { ...query, config: '' }
  const numbers = visitNumbers(counted(all, me), dimension)
  const former = visitNumbers(counted(before(all), me), dimension).totalVisit
  return {
    visitNumberDTO: { ...numbers, totalVisitMoM: growth(numbers.totalVisit, former) },
    lastSyncType: 1,
    lastSyncTime: lastAnalysis('09:30'),
  }
})

// The intervals come from the card's settings; without them the answer is an empty list.
answer(visitTimerStat, (query, me) => {
  const { intervals = [], dimension } = settings(query)
  const minutes = minutesBy(counted(query, me), dimension)
  return intervals.map(({ start, end }) => {
    // The start belongs to an interval and the end does not: with 0 to 30 and 30 to 60, a visit of
    // 30 minutes counts in the second only. An end that is missing or 0 leaves the interval open
    // upwards.
    const visitNum = minutes.filter(value => value >= Number(start) && value < (Number(end) || Infinity)).length
    return { start: Number(start), end: Number(end), visitNum, visitRate: percent(visitNum, minutes.length) }
  })
})
answer(avgStat, (query, me) => ({ avgVisitTimer: averageMinutes(counted(query, me), settings(query).dimension) ?? 0, variance: BENCHMARKS.minutes }))

/** Customers by a level of theirs, those levels that the card shows. */
function shares<Level>({ customers }: Figures, levels: Level[], levelOf: (customer: Figures['customers'][number]) => Level) {
  // The total takes in customers whose level is not shown. With 10 customers, 4 of them at A, and
  // only A asked for, the share is 4 of 10, so the shown rates need not add up to the whole.
  const total = customers.length
  return levels.map((level) => {
    const count = customers.filter(customer => levelOf(customer) === level).length
    return { level, id: String(level), count, rate: percent(count, total), total }
  })
}
answer(intentCard, (query, me) => {
  const { dimension, intentLevels = ['A', 'B', 'C', 'D', 'E'] } = settings(query)
  // Sorting works in place, hence the copy; the levels come out from A onwards in whatever order
  // they were set.
  const levels = [...intentLevels].sort() as IntentLevel[]
  // Only the dimension 'ai' takes the AI's rating; any other value, or none, takes the one given
  // by hand. The generic level is then renamed to the field this card reads.
  return { intentLevels: shares(counted(query, me), levels, customer => dimension === 'ai' ? customer.aiIntent : customer.intent).map(({ level, ...share }) => ({ ...share, intentLevel: level })) }
})
answer(dealCard, (query, me) => {
  const { dealStatus = [1, 2, 3] } = settings(query)
  // Without a comparator sort compares as text, which gives the right order for one-digit stages
  // such as 1, 2 and 3.
  const stages = [...dealStatus].sort() as DealStage[]
  return { deals: shares(counted(query, me), stages, ({ deal }) => deal).map(({ level, ...share }) => ({ ...share, dealText: dealStatusEnum[level as 1] })) }
})

/** What the portrait tells, and of how many customers it is known. */
const portraitFields = profileFields.filter(({ key }) => ['purpose', 'concerns', 'wish', 'area'].includes(key))
// A customer counts under a field when there is an answer to it, so one customer can count under
// several fields or under none.
answer(portraitInsightCard, (query, me) => {
  const { customers } = counted(query, me)
  return { portraits: portraitFields.map(field => ({ fieldCode: field.id, fieldName: field.title, count: customers.filter(customer => answerOf(customer, field)).length })) }
})
answer(dataResistancePoint, (query, me) => ({ resistancePoints: resistanceOf(counted(query, me)) }))

// ── Consultants ─────────────────────────────────────────────────────────────

answer(dataJobPerformance, (query, me) => {
  const all = counted(query, me)
  const { dimension } = settings(query)
  // Takes the measure as a parameter, so that both rates are ranked by the same rule, and renames
  // the value to rate.
  const ranked = (of: typeof coverage.audio) => rank(perConsultant(me.estateId, all, of), dimension).map(({ value, ...person }) => ({ ...person, rate: value }))
  // Both rankings are needed before the answer is built: their rates give the variance, and the
  // lists themselves are sent too.
  const [userAudioRates, userDizevRates] = [ranked(coverage.audio), ranked(coverage.dizev)]
  return {
    audioRate: { rate: coverage.audio(all) ?? 0, variance: spread(userAudioRates.map(({ rate }) => rate)) },
    dizevRate: { rate: coverage.dizev(all) ?? 0, variance: spread(userDizevRates.map(({ rate }) => rate)) },
    userAudioRates,
    userDizevRates,
  }
})

/** Quality is counted by visits or by customers; its `dimension` is the order of the consultants. */
function qualityOf(query: StatQuery) {
  // Each measure holds on to the query and takes only figures, so the same function serves the
  // whole project and, through perConsultant, a single person.
  return {
    serviceScore: (figures: Figures) => scoreOf(figures, settings(query).statDimension),
    visitTimer: (figures: Figures) => averageMinutes(figures, settings(query).statDimension),
  }
}
answer(workQualityStat, (query, me) => {
  const all = counted(query, me)
  const { serviceScore, visitTimer } = qualityOf(query)
  // The two variances differ in kind: the score's is the spread among consultants, while the one
  // for minutes is a fixed benchmark.
  return {
    serviceScore: { statisticData: serviceScore(all) ?? 0, variance: spread(perConsultant(me.estateId, all, serviceScore).map(({ value }) => value)) },
    visitTimer: { statisticData: visitTimer(all) ?? 0, variance: BENCHMARKS.minutes },
  }
})
answer(workQualityuserStat, (query, me) => {
  const { serviceScore, visitTimer } = qualityOf(query)
  // Each measure gets a ranking of its own, so a consultant may lead one list and close the other.
  const ranked = (of: typeof serviceScore) => rank(perConsultant(me.estateId, counted(query, me), of), settings(query).dimension).map(({ value, ...person }) => ({ ...person, statisticData: value }))
  return { serviceScoreList: ranked(serviceScore), visitTimerList: ranked(visitTimer) }
})
answer(dataUsageData, (query, me) => ({ user: usageIn(me.estateId, query, true), manager: usageIn(me.estateId, query, false) }))

// ── Talk ────────────────────────────────────────────────────────────────────

answer(pinModelList, ({ modelCategory }, { tenantId }) => modelsOf(tenantId, Number(modelCategory)).map(({ id, modelName }) => ({ modelId: id, modelName })))
answer(lastSyncTime, () => lastAnalysis('02:00'))
answer(needLastSyncTime, () => lastAnalysis('02:00'))

/**
 * Share of a model's talk points that was carried out. The query's modelId picks the model, which
 * is why two cards can use this same handler.
 */
function execution(query: StatQuery & { modelId: string }, me: Me) {
  const { dimension, label, showDimension } = settings(query)
  // With showDimension 'sell_point' only selling points pass; with any other value the first test
  // no longer matters and all points stay.
  const points = pointsOf(query.modelId).filter(({ isSellingPoint }) => isSellingPoint || showDimension !== 'sell_point')
  // One function over fixed points, so the overall rate and the consultants' rates are measured
  // against the same list.
  const rateOf = (figures: Figures) => executionOf(figures, points, dimension)
  const all = counted(query, me)
  // The label 'standard' compares with a fixed benchmark; any other label shows how far the
  // consultants lie apart.
  return { rate: rateOf(all) ?? 0, variance: label === 'standard' ? BENCHMARKS.execution : spread(perConsultant(me.estateId, all, rateOf).map(({ value }) => value)) }
}
answer(cardStat, execution)
answer(needCardStat, execution)

const pointsIn = (tenantId: string, category: number) => modelsOf(tenantId, category).flatMap(({ id }) => pointsOf(id))

/** Talk points by how often they were told to customers of a stage. */
function pointRanking(pointsFor: (tenantId: string) => ReturnType<typeof pointsOf>) {
  // Returns a handler instead of an answer, because the points depend on the tenant, who is known
  // only when a request comes in.
  return (query: StatQuery & { size: number, visitType: string }, me: Me) => {
    const { dimension } = settings(query)
    // The visit type replaces the card's own settings for the count, so the dimension has to be
    // read from the original query first.
    const all = counted({ ...query, config: JSON.stringify({ visitType: query.visitType }) }, me)
    // Each point is measured alone, as a list of one. Points whose value is null are taken out
    // after ranking, so they appear neither in the content nor in the total.
    const content = rank(pointsFor(me.tenantId).map(point => ({ speechId: point.id, speechName: point.name, value: executionOf(all, [point]) })), dimension)
      .flatMap(({ value, ...point }) => value === null ? [] : [{ ...point, rate: value }])
    // The total is taken before the cut: with 12 ranked points and a size of 5, the card gets 5
    // rows and a total of 12.
    return { content: content.slice(0, query.size), total: content.length }
  }
}
answer(projectSaleStat, pointRanking(tenantId => pointsIn(tenantId, SALES).filter(({ isSellingPoint }) => isSellingPoint)))
answer(demandStat, pointRanking(tenantId => pointsIn(tenantId, NEEDS)))

const salesDimensions = (tenantId: string) => modelsOf(tenantId, SALES).flatMap(({ id }) => dimensionsOf(id))
answer(hotWordsDimensionList, (_, { tenantId }) => salesDimensions(tenantId).map(({ id, name }) => ({ dimensionId: id, dimensionName: name })))
answer(hotWordsStatList, (query, me) => {
  // The dimension is looked up among the tenant's own sales models. An id that is not found there
  // passes undefined as the speech ids instead of failing here.
  const words = hotWordsOf(counted(query, me), salesDimensions(me.tenantId).find(({ id }) => id === query.dimensionId)?.speechIds)
  return { content: words.slice(0, query.size), total: words.length }
})
answer(rhetoricCardStat, (query, { estateId }) => {
  // Collects the ids of titles and of their direct children, since a sentence may hang on either
  // level.
  const titleIds = scripts.filter(script => script.estateId === estateId).flatMap(({ titles }) => titles.flatMap(({ id, children = [] }) => [id, ...children.map(({ id }) => id)]))
  const written = scriptSentences.filter(({ titleId }) => titleIds.includes(titleId))
  // The word count adds up text lengths, so it counts characters: a sentence of 12 Chinese
  // characters adds 12.
  return {
    editCount: written.length,
    wordCount: written.reduce((sum, { text }) => sum + text.length, 0),
    lookCount: Math.abs(usageIn(estateId, query, true).learn),
  }
})

// ── Risks ───────────────────────────────────────────────────────────────────

answer(riskAllStat, (query, me) => ({ num: risksOf(counted(query, me), query.dimension).reduce((sum, { num }) => sum + num, 0) }))
answer(riskStat, (query, me) => {
  // Here the total is the number of kinds of risk, whereas the card above sums their num: two
  // risks with 3 and 4 give 2 here and 7 there.
  const risks = risksOf(counted(query, me), query.dimension)
  return { content: risks.slice(0, query.size), total: risks.length }
})
answer(visitStat, (query, me) => {
  const wanted = settings(query).dimension !== 'invalid'
  // Only special visits whose valid flag is the wanted one are grouped under their own visitLabel.
  // Ordinary visits never match, as undefined equals neither true nor false.
  const reasons = counted(query, me).by(({ special }) => special?.valid === wanted ? special.visitLabel : '')
  return [...reasons].filter(([visitLabel]) => visitLabel).map(([visitLabel, { visits }]) => ({ visitLabel, num: visits.length })).sort((a, b) => b.num - a.num)
})

answer(reportUserStat, (_, { estateId }) => monthReport(estateId))
