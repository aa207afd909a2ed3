import type { Visit } from './visits'
import type { CardContent, CardType, SpeechTag } from '@/api/visit'
import { projectOf } from '../account/organization'
import { dimensionsOf, LABELS, modelOf, NEEDS, pointsOf, RISKS, SALES, talkPointOf } from '../models/models'
import { routeTable } from '../models/routeTable'
import { scenesOf } from './scenes'
import { hitsOfVisit, mentionedShare, mentionRate } from './visitFacts'

/** What the models found in one visit. */
function findings(visit: Visit) {
  const hits = hitsOfVisit(visit)
  const hitsOf = (speechIds: string[]) => hits.filter(({ speechId }) => speechIds.includes(speechId))
  const modelsIn = (category: number) => visit.modelIds.map(id => modelOf(id)!).filter(({ modelCategory }) => modelCategory === category)
  const tag = (speechId: string): SpeechTag => {
    const files = [...new Set(hitsOf([speechId]).map(({ audioId }) => audioId))]
    return { speechId, speechName: talkPointOf(speechId)!.name, matches: files.map(id => ({ fileId: { id }, speechId })) }
  }
  const mentionedTags = (speechIds: string[]) => speechIds.filter(id => hitsOf([id]).length).map(tag)
  return {
    visit,
    hitsOf,
    tag,
    mentionedTags,
    modelsIn,
    /** The talk points of a category that came up. */
    tags: (category: number) => mentionedTags(modelsIn(category).flatMap(({ id }) => pointsOf(id)).map(({ id }) => id)),
    share: (speechIds: string[]) => mentionedShare(hits, speechIds),
  }
}

type Findings = ReturnType<typeof findings>

/** The ids are empty if the user has not chosen. */
interface Choice { modelId: string, sceneId: string }

const contents: { [Type in CardType]: (found: Findings, choice: Choice) => CardContent[Type] } = {
  risk: ({ tags }) => ({ tags: tags(RISKS) }),
  demand: ({ tags }) => ({ tags: tags(NEEDS), match: tags(NEEDS).length }),
  label: ({ modelsIn, mentionedTags }) => ({
    labels: modelsIn(LABELS)
      .flatMap(({ id }) => dimensionsOf(id))
      .map(({ id, name, speechIds }) => ({ dimensionId: id, dimensionName: name, speechTags: mentionedTags(speechIds) }))
      .filter(({ speechTags }) => speechTags.length),
  }),
  analyze: ({ visit, modelsIn, tag, hitsOf, share }, choice) => {
    const offered = modelsIn(SALES)
    const { id: modelId } = offered.find(({ id }) => id === choice.modelId) ?? offered[0] ?? { id: '' }
    const dimensions = dimensionsOf(modelId)
    return {
      modelId,
      models: offered.map(({ id, modelName }) => ({ id, modelName, versionNoText: '' })),
      compRate: mentionRate(visit, modelId),
      dimensionReaches: dimensions.map(({ id, name, speechIds }) => ({
        id,
        name,
        count: hitsOf(speechIds).length,
        rate: share(speechIds),
      })),
      speechTags: dimensions.flatMap(({ id, speechIds }) => speechIds.map(speechId => ({
        ...tag(speechId),
        dimensionId: id,
        hasSelected: Number(hitsOf([speechId]).length > 0),
      }))),
    }
  },
  scene: ({ visit, share }, { sceneId }) => {
    const { tenantId } = projectOf(visit.estateId)!
    return {
      scenes: scenesOf(tenantId).map(({ id, sceneName }) => ({ id, sceneName })),
      ...routeTable(tenantId, sceneId, speechIds => Math.round(100 * share(speechIds))),
    }
  },
}

/** Every visit with recordings has these cards. */
export const cards: { id: string, type: CardType, name?: string }[] = [
  { id: '1', type: 'label' },
  { id: '2', type: 'risk' },
  { id: '3', type: 'analyze' },
  { id: '4', type: 'demand' },
  { id: '7', type: 'scene', name: '接待动线' },
]

export function cardContent<Type extends CardType>(type: Type, visit: Visit, choice: Choice): CardContent[Type] {
  return contents[type](findings(visit), choice)
}
