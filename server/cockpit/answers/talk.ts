import type { Me } from '../../account/sessions'
import type { Figures } from '../../analytics/figures'
import type { Dimension } from '../../models/modelOutline'
import type { CockpitQuery, QueryRow } from '../cockpit'
import type { ModelRate, RankedWord, RouteRate } from '@/api/cockpit'
import {
  dimensionSelectList,
  saleModelStatByEstate,
  saleModelStatByTeam,
  saleModelStatByUser,
  sceneStatByEstate,
  sceneStatByTeam,
  sceneStatByUser,
  speechRank,
  tagDimensionSelectList,
  tagRank,
} from '@/api/cockpit'
import { projectName, projectOf } from '../../account/organization'
import { groupBy } from '../../analytics/figures'
import { executionOf } from '../../analytics/measures'
import { dimensionsOf, LABELS, modelsOf, NEEDS, talkPointOf } from '../../models/modelOutline'
import { routeTable } from '../../models/routeTable'
import { hitsOfVisit } from '../../visits/visitFacts'
import { answerCockpit, cockpitFigures, ranked, staffRows, teamRows } from '../cockpit'

// ── How much of the talk was carried out ────────────────────────────────────

const executionIn = (figures: Figures) => (speechIds: string[]) => executionOf(figures, speechIds.map(id => talkPointOf(id)!))

function modelRate({ modelId = '', versionNo }: CockpitQuery, figures: Figures): ModelRate {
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
function routeRate({ sceneId = '' }: CockpitQuery, figures: Figures, { tenantId }: Me): RouteRate {
  return routeTable(tenantId, sceneId, executionIn(figures))
}

/** Sorts the rows by rate, the best first. Rows without a rate come last. */
function rated<Row, Rate extends { execRate: number | null }>(
  rows: QueryRow<Row>[],
  me: Me,
  measure: (query: CockpitQuery, figures: Figures, me: Me) => Rate,
) {
  return ranked(rows, own => measure(own, cockpitFigures(own, me), me), ({ execRate }) => execRate ?? -1)
}
const estateRow = ({ estateId }: Me) => ({ estateId, estateName: projectName(estateId), estateLogo: projectOf(estateId)!.logo })

answerCockpit(saleModelStatByUser, (query, me) => ({ user: rated(staffRows(query, me), me, modelRate) }))
answerCockpit(saleModelStatByTeam, (query, me) => ({ team: rated(teamRows(query, me), me, modelRate) }))
answerCockpit(saleModelStatByEstate, (query, me) => ({ ...estateRow(me), ...modelRate(query, cockpitFigures(query, me)) }))
answerCockpit(sceneStatByUser, (query, me) => ({ user: rated(staffRows(query, me), me, routeRate) }))
answerCockpit(sceneStatByTeam, (query, me) => ({ team: rated(teamRows(query, me), me, routeRate) }))
answerCockpit(sceneStatByEstate, (query, me) => ({ ...estateRow(me), ...routeRate(query, cockpitFigures(query, me), me) }))

// ── What customers spoke of ─────────────────────────────────────────────────

const dimensionsIn = (category: number, { tenantId }: Me) => modelsOf(tenantId, category).flatMap(({ id }) => dimensionsOf(id))
const named = ({ id, name }: Dimension) => ({ dimensionId: id, dimensionName: name })

/** Talk points by the number of customers whose visits touched them. */
function wordsOf(category: number, query: CockpitQuery, me: Me): RankedWord[] {
  const counted = cockpitFigures(query, me).visits.filter(({ special }) => !special)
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

answerCockpit(dimensionSelectList, (_, me) => dimensionsIn(NEEDS, me).map(named))
answerCockpit(tagDimensionSelectList, (_, me) => dimensionsIn(LABELS, me).map(named))
answerCockpit(speechRank, (query, me) => ({ speechRank: wordsOf(NEEDS, query, me) }))
answerCockpit(tagRank, (query, me) => ({ tagSpeechRank: wordsOf(LABELS, query, me) }))
