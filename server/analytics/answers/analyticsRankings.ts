import type { Me } from '../../account/sessions'
import type { TalkPoint } from '../../models/models'
import type { Figures } from '../figures'
import type { Rows, StatQuery } from '@/api/analytics'
import { demandStat, hotWordsDimensionList, hotWordsStatList, projectSaleStat, riskAllStat, riskStat, visitStat } from '@/api/analytics'
import { getDemandCountUserApi, getHotWordUserApi, getSellUserhApi, getSpecialCountUserApi, getWarnCountUserApi } from '@/api/analyticsDetail'
import { pageOf } from '../../core/paging'
import { dimensionsOf, modelsOf, NEEDS, pointsIn, SALES, sellingPointsOf } from '../../models/models'
import { figuresOf, settings } from '../figures'
import { answerFigures as answer } from '../figuresFor'
import { executionOf, hotWordsOf, perConsultant, pointRates, rank, riskHits, risksOf } from '../measures'

/** The rankings of a project, and behind each row its consultants. */

const paged = <Row>(rows: Row[], { page = 1, size }: Rows) => pageOf(rows, { page, size })

/** Consultants to whom nothing of it belongs are left out. */
function counting(query: StatQuery, { estateId }: Me, count: (own: Figures) => number) {
  return rank(perConsultant(estateId, figuresOf(estateId, query), count)).flatMap(({ value: num, ...person }) => num ? [{ ...person, num }] : [])
}

// ── Talk points, by how often they were told to customers of a stage ────────

type OfStage = StatQuery & { visitType: string, sort?: string }
const toldIn = ({ visitType, ...query }: OfStage, { estateId }: Me) => figuresOf(estateId, { ...query, config: JSON.stringify({ visitType }) })
const orderOf = (query: OfStage) => query.sort ?? settings(query).dimension

function pointRanking(pointsFor: (tenantId: string) => TalkPoint[]) {
  return (query: OfStage & Rows, me: Me) => paged(pointRates(toldIn(query, me), pointsFor(me.tenantId), orderOf(query)), query)
}
answer(projectSaleStat, pointRanking(sellingPointsOf))
answer(demandStat, pointRanking(tenantId => pointsIn(tenantId, NEEDS)))

function tellers(query: OfStage & { speechId: string }, me: Me) {
  const points = [SALES, NEEDS].flatMap(category => pointsIn(me.tenantId, category)).filter(({ id }) => id === query.speechId)
  return rank(perConsultant(me.estateId, toldIn(query, me), own => executionOf(own, points), { me }), orderOf(query)).map(({ value: rate, ...person }) => ({ ...person, rate }))
}
answer(getSellUserhApi, tellers)
answer(getDemandCountUserApi, tellers)

// ── Words ───────────────────────────────────────────────────────────────────

const salesDimensions = (tenantId: string) => modelsOf(tenantId, SALES).flatMap(({ id }) => dimensionsOf(id))
const pointsOfDimension = (tenantId: string, dimensionId: string) => salesDimensions(tenantId).find(({ id }) => id === dimensionId)?.speechIds

answer(hotWordsDimensionList, (_, { tenantId }) => salesDimensions(tenantId).map(({ id, name }) => ({ dimensionId: id, dimensionName: name })))
answer(hotWordsStatList, (query, { tenantId, estateId }) => paged(hotWordsOf(figuresOf(estateId, query), pointsOfDimension(tenantId, query.dimensionId)), query))
answer(getHotWordUserApi, (query, me) => counting(query, me, own => hotWordsOf(own, [query.speechId]).find(({ ruleName }) => ruleName === query.ruleName)?.num ?? 0))

// ── Risks and special visits ────────────────────────────────────────────────

answer(riskAllStat, (query, { estateId }) => ({ num: riskHits(figuresOf(estateId, query), query.dimension).length }))
answer(riskStat, (query, { estateId }) => paged(risksOf(figuresOf(estateId, query), query.dimension), query))
answer(getWarnCountUserApi, (query, me) => {
  const touched = (own: Figures) => riskHits(own, query.dimension).filter(({ speechId }) => speechId === query.speechId)
  const own = figuresOf(me.estateId, query).by(({ userId }) => userId)
  return counting(query, me, figures => touched(figures).length).map(person => ({ ...person, hitIdList: touched(own.get(person.userId)!).map(({ hitId }) => hitId) }))
})

function specialIn(figures: Figures, query: StatQuery & { dimension?: string }) {
  const wanted = (query.dimension ?? settings(query).dimension) !== 'invalid'
  return figures.visits.flatMap(({ special }) => special?.valid === wanted ? [special.visitLabel] : [])
}
answer(visitStat, (query, { estateId }) => {
  const labels = specialIn(figuresOf(estateId, query), query)
  return [...new Set(labels)].map(visitLabel => ({ visitLabel, num: labels.filter(label => label === visitLabel).length })).sort((a, b) => b.num - a.num)
})
answer(getSpecialCountUserApi, (query, me) => counting(query, me, own => specialIn(own, query).filter(label => label === query.visitLabel).length))
