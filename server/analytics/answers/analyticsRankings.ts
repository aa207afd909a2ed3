import type { Me } from '../../account/sessions'
import type { TalkPoint } from '../../models/models'
import type { Figures } from '../figures'
import type { Rows, StatQuery } from '@/api/analytics'
import { demandStat, hotWordsDimensionList, hotWordsStatList, projectSaleStat, riskAllStat, riskStat, visitStat } from '@/api/analytics'
import { getDemandCountUserApi, getHotWordUserApi, getSellUserhApi, getSpecialCountUserApi, getWarnCountUserApi } from '@/api/analyticsDetail'
import { pageOf } from '../../core/paging'
import { dimensionsOf, modelsOf, NEEDS, pointsIn, SALES, sellingPointsOf } from '../../models/models'
import { answerFigures as answer } from '../answerFigures'
import { consultantOf, figuresOf, settings } from '../figures'
import { asRate, countEach, executionOf, hotWordsOf, perConsultant, pointRates, rank, riskHits, risksOf } from '../measures'

/** The rankings of a project, and the consultants behind each row. */

const paged = <Row>(rows: Row[], { page = 1, size }: Rows) => pageOf(rows, { page, size })

/** Leaves out consultants whose count is zero. */
function rankByCount(query: StatQuery, { estateId }: Me, count: (own: Figures) => number) {
  const people = rank(perConsultant(estateId, figuresOf(estateId, query), count))
  return people.flatMap(({ value: num, ...person }) => num ? [{ ...person, num }] : [])
}

// ── Talk points, by how often they were told to customers of a stage ────────

type OfStage = StatQuery & { visitType: string, sort?: string }
function figuresOfStage({ visitType, ...query }: OfStage, { estateId }: Me): Figures {
  return figuresOf(estateId, { ...query, config: JSON.stringify({ visitType }) })
}
const orderOf = (query: OfStage) => query.sort ?? settings(query).dimension

function pointRanking(pointsFor: (tenantId: string) => TalkPoint[]) {
  return (query: OfStage & Rows, me: Me) => {
    const rates = pointRates(figuresOfStage(query, me), pointsFor(me.tenantId), orderOf(query))
    return paged(rates, query)
  }
}
answer(projectSaleStat, pointRanking(sellingPointsOf))
answer(demandStat, pointRanking(tenantId => pointsIn(tenantId, NEEDS)))

function consultantRates(query: OfStage & { speechId: string }, me: Me) {
  const points = [SALES, NEEDS].flatMap(category => pointsIn(me.tenantId, category)).filter(({ id }) => id === query.speechId)
  const people = perConsultant(me.estateId, figuresOfStage(query, me), own => executionOf(own, points), { me })
  return rank(people, orderOf(query)).map(asRate)
}
answer(getSellUserhApi, consultantRates)
answer(getDemandCountUserApi, consultantRates)

// ── Words ───────────────────────────────────────────────────────────────────

const salesDimensions = ({ tenantId }: Me) => modelsOf(tenantId, SALES).flatMap(({ id }) => dimensionsOf(id))

answer(hotWordsDimensionList, (_, me) => salesDimensions(me).map(({ id, name }) => ({ dimensionId: id, dimensionName: name })))
answer(hotWordsStatList, (query, me) => {
  const dimension = salesDimensions(me).find(({ id }) => id === query.dimensionId)
  return paged(hotWordsOf(figuresOf(me.estateId, query), dimension?.speechIds), query)
})
answer(getHotWordUserApi, ({ speechId, ruleName, ...query }, me) => {
  const timesSaid = (own: Figures) => hotWordsOf(own, [speechId]).find(word => word.ruleName === ruleName)?.num ?? 0
  return rankByCount(query, me, timesSaid)
})

// ── Risks and special visits ────────────────────────────────────────────────

answer(riskAllStat, (query, { estateId }) => ({ num: riskHits(figuresOf(estateId, query), query.dimension).length }))
answer(riskStat, (query, { estateId }) => paged(risksOf(figuresOf(estateId, query), query.dimension), query))
answer(getWarnCountUserApi, (query, me) => {
  const touched = (own: Figures) => riskHits(own, query.dimension).filter(({ speechId }) => speechId === query.speechId)
  const received = figuresOf(me.estateId, query).by(consultantOf)
  return rankByCount(query, me, own => touched(own).length).map((person) => {
    const hits = touched(received.get(person.userId)!)
    return { ...person, hitIdList: hits.map(({ hitId }) => hitId) }
  })
})

function specialIn(figures: Figures, query: StatQuery & { dimension?: string }) {
  const isValid = (query.dimension ?? settings(query).dimension) !== 'invalid'
  return figures.visits.flatMap(({ special }) => special?.valid === isValid ? [{ visitLabel: special.visitLabel }] : [])
}
answer(visitStat, (query, { estateId }) => countEach(specialIn(figuresOf(estateId, query), query), ({ visitLabel }) => visitLabel))
answer(getSpecialCountUserApi, (query, me) => {
  const isAsked = ({ visitLabel }: { visitLabel: string }) => visitLabel === query.visitLabel
  return rankByCount(query, me, own => specialIn(own, query).filter(isAsked).length)
})
