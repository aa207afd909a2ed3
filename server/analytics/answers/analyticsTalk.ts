import type { Me } from '../../account/sessions'
import type { Figures } from '../figures'
import type { StatQuery } from '@/api/analytics'
import type { OfModel, OfTalk } from '@/api/analyticsDetail'
import { cardStat, lastSyncTime, needCardStat, needLastSyncTime, pinModelList } from '@/api/analytics'
import { demandTalk, salesTalk } from '@/api/analyticsDetail'
import { dimensionsOf, modelsOf, pointsOf } from '../../models/models'
import { ofTeam, perTeam } from '../breakdown'
import { consultantOf, figuresOf, settings, stageCounted } from '../figures'
import { answerFigures as answer } from '../figuresFor'
import { BENCHMARKS, executionOf, lastAnalysis, perConsultant, rank, spread } from '../measures'

answer(pinModelList, ({ modelCategory }, { tenantId }) => modelsOf(tenantId, Number(modelCategory)).map(({ id, modelName }) => ({ modelId: id, modelName })))
answer(lastSyncTime, () => lastAnalysis('02:00'))
answer(needLastSyncTime, () => lastAnalysis('02:00'))

type Asked = StatQuery & OfModel & Partial<OfTalk>

/** The talk points that are asked about: of a model, one of its dimensions, or a single one. */
function pointsAsked({ modelId, speechId, dimensionId, ...query }: Asked) {
  const onlySelling = (query.showDimension ?? settings(query).showDimension) === 'sell_point'
  return pointsOf(modelId).filter(point => (point.isSellingPoint || !onlySelling) && (!dimensionId || point.dimensionId === dimensionId) && (!speechId || point.id === speechId))
}
type Points = ReturnType<typeof pointsAsked>

const rateIn = (query: Asked, points: Points = pointsAsked(query)) => (figures: Figures) => executionOf(figures, points, settings(query).dimension)

function execution(query: Asked, { estateId }: Me) {
  const figures = figuresOf(estateId, query)
  const rateOf = rateIn(query)
  return { rate: rateOf(figures), variance: settings(query).label === 'standard' ? BENCHMARKS.execution : spread(perConsultant(estateId, figures, rateOf).map(({ value }) => value)) }
}
answer(cardStat, execution)
answer(needCardStat, execution)

const stages = ['first', 'second', 'third_more'] as const
/** All visits, then each stage that the card counts. */
const typesOf = (query: Asked) => ['all', ...stages.filter(stage => settings(query).visitTypes?.includes(stage) ?? true)]

function ofType(figures: Figures, visitType = 'all'): Figures | undefined {
  return visitType === 'all' ? figures : figures.by(stageCounted).get(visitType as typeof stages[number])
}

/** Whose visits are on show, of one stage or of all. */
function figuresAsked(query: Asked, { estateId }: Me): Figures | undefined {
  const own = ofTeam(figuresOf(estateId, query), query.teamId)
  return query.userId ? own.by(consultantOf).get(query.userId) : own
}

for (const { types, teams, dimensions, speeches, people } of [salesTalk, demandTalk]) {
  answer(types, (query, me) => typesOf(query).map((visitType) => {
    const figures = ofType(figuresOf(me.estateId, query), visitType)
    return { visitType, rate: figures ? rateIn(query)(figures) : null }
  }))

  answer(teams, (query, { estateId }) => {
    const figures = ofType(figuresOf(estateId, query), query.visitType)
    return figures ? perTeam(estateId, figures, own => ({ rate: rateIn(query)(own) })) : []
  })

  /** Each stage lists the same dimensions, so that their rates can be laid over each other. */
  answer(dimensions, (query, me) => {
    const [figures, points] = [figuresAsked(query, me), pointsAsked(query)]
    const asked = dimensionsOf(query.modelId).map(({ id, name }) => ({ id, name, own: points.filter(({ dimensionId }) => dimensionId === id) })).filter(({ own }) => own.length)
    return typesOf(query).map((visitType) => {
      const counted = figures && ofType(figures, visitType)
      return { visitType, dimensionList: asked.map(({ id, name, own }) => ({ dimensionId: id, dimensionName: name, rate: (counted && rateIn(query, own)(counted)) ?? 0 })) }
    })
  })

  /** The chosen one stands among the others of its dimension. */
  answer(speeches, (query, me) => {
    const figures = figuresAsked(query, me)
    const counted = figures && ofType(figures, query.visitType)
    return pointsAsked({ ...query, speechId: '' }).map(point => ({ speechId: point.id, speechName: point.name, rate: (counted && rateIn(query, [point])(counted)) ?? 0 }))
  })

  /** Whoever is chosen stands among their colleagues. */
  answer(people, (query, me) => {
    const figures = ofType(figuresAsked({ ...query, userId: '' }, me)!, query.visitType)
    return figures ? rank(perConsultant(me.estateId, figures, rateIn(query), { ...query, me })).map(({ value: rate, ...person }) => ({ ...person, rate })) : []
  })
}
