import type { Me } from '../../account/sessions'
import type { Figures } from '../../analytics/figures'
import type { Dimension } from '../../models/modelOutline'
import type { Asking, BoardQuery } from '../board'
import type { ModelRate, RankedWord, RouteRate } from '@/api/board'
import { dimensionSelectList, saleModelStatByEstate, saleModelStatByTeam, saleModelStatByUser, sceneStatByEstate, sceneStatByTeam, sceneStatByUser, speechRank, tagDimensionSelectList, tagRank } from '@/api/board'
import { projectOf } from '../../account/places'
import { groupBy } from '../../analytics/figures'
import { executionOf } from '../../analytics/measures'
import { dimensionsOf, LABELS, modelsOf, NEEDS, talkPointOf } from '../../models/modelOutline'
import { routeTable } from '../../models/routeTable'
import { hitsOfVisit } from '../../visits/visitFacts'
import { answerBoard, boardFigures, ranked, staffRows, teamRows } from '../board'

// ── How much of the talk was carried out ────────────────────────────────────

const executionIn = (figures: Figures) => (speechIds: string[]) => executionOf(figures, speechIds.map(id => talkPointOf(id)!))

function modelRate({ modelId = '', versionNo }: BoardQuery, figures: Figures): ModelRate {
  const dimensions = dimensionsOf(modelId, versionNo)
  const rate = executionIn(figures)
  return {
    execRate: rate(dimensions.flatMap(({ speechIds }) => speechIds)),
    dimensionRate: dimensions.map(({ name, speechIds }) => ({
      dimensionName: name,
      execRate: rate(speechIds),
      speech: speechIds.map(speechId => ({ speechId, speechName: talkPointOf(speechId)!.name, execRate: rate([speechId]) })),
    })),
  }
}
function routeRate({ sceneId = '' }: BoardQuery, figures: Figures, { tenantId }: Me): RouteRate {
  return routeTable(tenantId, sceneId, executionIn(figures))
}

/** The best first; whoever received nobody comes last. */
function rated<Row, Rate extends { execRate: number | null }>(
  rows: Asking<Row>[],
  me: Me,
  measure: (query: BoardQuery, figures: Figures, me: Me) => Rate,
) {
  return ranked(rows, own => measure(own, boardFigures(own, me), me), ({ execRate }) => execRate ?? -1)
}
function estateRow({ estateId }: Me) {
  const { name, showName, logo } = projectOf(estateId)!
  return { estateId, estateName: showName || name, estateLogo: logo }
}

answerBoard(saleModelStatByUser, (query, me) => ({ user: rated(staffRows(query, me), me, modelRate) }))
answerBoard(saleModelStatByTeam, (query, me) => ({ team: rated(teamRows(query, me), me, modelRate) }))
answerBoard(saleModelStatByEstate, (query, me) => ({ ...estateRow(me), ...modelRate(query, boardFigures(query, me)) }))
answerBoard(sceneStatByUser, (query, me) => ({ user: rated(staffRows(query, me), me, routeRate) }))
answerBoard(sceneStatByTeam, (query, me) => ({ team: rated(teamRows(query, me), me, routeRate) }))
answerBoard(sceneStatByEstate, (query, me) => ({ ...estateRow(me), ...routeRate(query, boardFigures(query, me), me) }))

// ── What customers spoke of ─────────────────────────────────────────────────

const dimensionsIn = (category: number, { tenantId }: Me) => modelsOf(tenantId, category).flatMap(({ id }) => dimensionsOf(id))
const named = ({ id, name }: Dimension) => ({ dimensionId: id, dimensionName: name })

/** Talk points by the number of customers whose visits touched them. */
function wordsOf(category: number, query: BoardQuery, me: Me): RankedWord[] {
  const counted = boardFigures(query, me).visits.filter(({ special }) => !special)
  const touched = counted.flatMap(visit => hitsOfVisit(visit).map(({ speechId }) => ({ speechId, customerId: visit.customerId })))
  const byPoint = groupBy(touched, ({ speechId }) => speechId)
  const customersTouching = (speechId: string) => new Set(byPoint.get(speechId)?.map(({ customerId }) => customerId))

  const dimensions = dimensionsIn(category, me).filter(({ id }) => !query.dimensionId || id === query.dimensionId)
  const words = dimensions.flatMap(dimension => dimension.speechIds.map(speechId => ({
    speechId,
    speechName: talkPointOf(speechId)!.name,
    ...named(dimension),
    score: customersTouching(speechId).size,
  })))
  return words.filter(({ score }) => score).sort((a, b) => b.score - a.score)
}

answerBoard(dimensionSelectList, (_, me) => dimensionsIn(NEEDS, me).map(named))
answerBoard(tagDimensionSelectList, (_, me) => dimensionsIn(LABELS, me).map(named))
answerBoard(speechRank, (query, me) => ({ speechRank: wordsOf(NEEDS, query, me) }))
answerBoard(tagRank, (query, me) => ({ tagSpeechRank: wordsOf(LABELS, query, me) }))
