import type { Dimension } from './modelOutline'
import type { RouteRate } from '@/api/cockpit'
import { essays, isAccepted } from '../scripts/essays'
import { scenesOf } from '../visits/scenes'
import { dimensionsOf, modelsOf, SALES, talkPointOf } from './modelOutline'

/** How much of the talk was told along a route, by areas and their dimensions. `rateOf` returns the rate of some talk points, in percent. */
export function routeTable(tenantId: string, sceneId: string, rateOf: (speechIds: string[]) => number | null): RouteRate {
  const scenes = scenesOf(tenantId)
  const { areas } = scenes.find(({ id }) => id === sceneId) ?? scenes[0]!
  const isOnRoute = ({ id }: Dimension) => areas.some(({ dimensionIds }) => dimensionIds.includes(id))
  const dimensions = modelsOf(tenantId, SALES).flatMap(({ id: modelId, modelName }) =>
    dimensionsOf(modelId).filter(isOnRoute).map(dimension => ({ ...dimension, modelName })))
  const hasEssay = (speechId: string) => essays.some(essay => essay.speechId === speechId && isAccepted(essay))
  return {
    execRate: rateOf(dimensions.flatMap(({ speechIds }) => speechIds)),
    dimensions: dimensions.map(({ id, name }) => ({ dimensionId: id, dimensionName: name })),
    area: areas.map(({ areaId, areaName, dimensionIds }) => {
      const areaDimensions = dimensions.filter(({ id }) => dimensionIds.includes(id))
      return {
        areaId,
        areaName,
        execRate: rateOf(areaDimensions.flatMap(({ speechIds }) => speechIds)),
        dimension: areaDimensions.map(({ id, name, modelId, modelName, speechIds }) => ({
          dimensionId: id,
          dimensionName: name,
          modelId,
          modelName,
          execRate: rateOf(speechIds),
          speech: speechIds.map(speechId => ({
            speechId,
            speechName: talkPointOf(speechId)!.name,
            execRate: rateOf([speechId]),
            ifHaveRange: hasEssay(speechId),
          })),
        })),
      }
    }),
  }
}
