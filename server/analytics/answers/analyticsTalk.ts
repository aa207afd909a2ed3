import type { Me } from '../../account/sessions'
import type { TalkPoint } from '../../models/models'
import type { Figures } from '../figures'
import type { Measure } from '../measures'
import type { StatQuery } from '@/api/analytics'
import type { OfModel, OfTalk } from '@/api/analyticsDetail'
import { cardStat, lastSyncTime, needCardStat, needLastSyncTime, pinModelList } from '@/api/analytics'
import { demandTalk, salesTalk } from '@/api/analyticsDetail'
import { dimensionsOf, modelsOf, pointsOf } from '../../models/models'
import { isChosen } from '../../models/pointChoice'
import { answerFigures as answer } from '../answerFigures'
import { ofTeam, perTeam } from '../breakdown'
import { consultantOf, figuresOf, groupBy, settings, stageOf } from '../figures'
import { asRate, BENCHMARKS, executionOf, lastAnalysisTime, perConsultant, rank, spread } from '../measures'

answer(pinModelList, ({ modelCategory }, { tenantId }) => {
  const models = modelsOf(tenantId, Number(modelCategory))
  return models.map(({ id, modelName }) => ({ modelId: id, modelName }))
})
answer(lastSyncTime, () => lastAnalysisTime('02:00'))
answer(needLastSyncTime, () => lastAnalysisTime('02:00'))

type Asked = StatQuery & OfModel & Partial<OfTalk>

/** The talk points that the request is about: all of a model, those of one dimension, or a single one. */
function requestedPoints(query: Asked): TalkPoint[] {
  const onlySelling = (query.showDimension ?? settings(query).showDimension) === 'sell_point'
  return pointsOf(query.modelId).filter(point => isChosen(point, query) && (point.isSellingPoint || !onlySelling))
}

function rateIn(query: Asked, points = requestedPoints(query)): Measure {
  const { dimension } = settings(query)
  return figures => executionOf(figures, points, dimension)
}

function execution(query: Asked, { estateId }: Me) {
  const figures = figuresOf(estateId, query)
  const rateOf = rateIn(query)
  const variance = settings(query).label === 'standard' ? BENCHMARKS.execution : spread(estateId, figures, rateOf)
  return { rate: rateOf(figures), variance }
}
answer(cardStat, execution)
answer(needCardStat, execution)

const stages = ['first', 'second', 'third_more'] as const
/** All visits, then each stage that the card counts. */
const typesOf = (query: Asked) => ['all', ...stages.filter(stage => settings(query).visitTypes?.includes(stage) ?? true)]

function ofType(figures: Figures | undefined, visitType = 'all'): Figures | undefined {
  return visitType === 'all' ? figures : figures?.by(stageOf).get(visitType as typeof stages[number])
}

/** The visits of the team or consultant that the request names. */
function requestedFigures(query: Asked, { estateId }: Me): Figures | undefined {
  const teamFigures = ofTeam(figuresOf(estateId, query), query.teamId)
  return query.userId ? teamFigures.by(consultantOf).get(query.userId) : teamFigures
}

/** If a rate couldn't be measured, the charts show 0. */
const drawnRate = (query: Asked, points: TalkPoint[], figures?: Figures) => (figures && rateIn(query, points)(figures)) ?? 0

for (const { types, teams, dimensions, speeches, people } of [salesTalk, demandTalk]) {
  answer(types, (query, me) => typesOf(query).map((visitType) => {
    const figures = ofType(figuresOf(me.estateId, query), visitType)
    return { visitType, rate: figures ? rateIn(query)(figures) : null }
  }))

  answer(teams, (query, { estateId }) => {
    const figures = ofType(figuresOf(estateId, query), query.visitType)
    return figures ? perTeam(estateId, figures, own => ({ rate: rateIn(query)(own) })) : []
  })

  /** Each stage lists the same dimensions, so that one chart can show the rates of all stages. */
  answer(dimensions, (query, me) => {
    const figures = requestedFigures(query, me)
    const points = groupBy(requestedPoints(query), ({ dimensionId }) => dimensionId)
    const dimensions = dimensionsOf(query.modelId).filter(({ id }) => points.has(id))
    return typesOf(query).map((visitType) => {
      const counted = ofType(figures, visitType)
      const dimensionList = dimensions.map(({ id, name }) => ({
        dimensionId: id,
        dimensionName: name,
        rate: drawnRate(query, points.get(id)!, counted),
      }))
      return { visitType, dimensionList }
    })
  })

  /** Ignores `speechId`, so that the chosen talk point is listed among the others of its dimension. */
  answer(speeches, (query, me) => {
    const counted = ofType(requestedFigures(query, me), query.visitType)
    return requestedPoints({ ...query, speechId: '' }).map(point => ({
      speechId: point.id,
      speechName: point.name,
      rate: drawnRate(query, [point], counted),
    }))
  })

  /** Ignores `userId`, so that the chosen consultant is listed among the colleagues. */
  answer(people, (query, me) => {
    const figures = ofType(requestedFigures({ ...query, userId: '' }, me), query.visitType)
    return figures ? rank(perConsultant(me.estateId, figures, rateIn(query), { ...query, me })).map(asRate) : []
  })
}
