import type { ModelDraft } from './standardModels'
import type { Rule, RuleMap } from '@/api/model'
import { projectOf } from '../account/organization'
import { RISKS, SALES, standardModels } from './standardModels'

export { LABELS, NEEDS, RISKS, SALES } from './standardModels'

export interface Model extends Omit<ModelDraft, 'dimensions'> {
  tenantId: string
  /** The change that waits for approval. */
  proposed?: { speechId: string, hasLabel: number, rules: RuleMap }
}

export interface Dimension { id: string, modelId: string, name: string, speechIds: string[] }

export interface TalkPoint {
  id: string
  modelId: string
  dimensionId: string
  name: string
  /** Whether the point is an argument for the project; greetings, for example, are not. */
  isSellingPoint: boolean
  /** The words by which the model recognises the point. The index is `hasLabel`: 0 or 1. */
  ruleMaps: (RuleMap | undefined)[]
}

/** Changes to models of these categories need approval. */
export const APPROVED_CATEGORIES = [RISKS]

/** Each company has its own copy of the standard models. The ids of a copy begin with these digits. */
const firstDigits: Record<string, string> = { 301: '', 302: '2' }
export const tenantCopyId = (tenantId: string, standardId: string) => (firstDigits[tenantId] ?? '') + standardId

export const models: Model[] = []
export const dimensions: Dimension[] = []
export const talkPoints: TalkPoint[] = []

function rules(speechId: string, sign: string, words: string[]): Rule[] {
  return words.map((word, at) => ({ id: `${speechId}${sign}${at}`, ruleName: word, ruleValue: word }))
}

function addModel(tenantId: string, { dimensions: drafts, versions, ...model }: ModelDraft): void {
  const toCopyId = (id: string) => tenantCopyId(tenantId, id)
  const modelId = toCopyId(model.id)
  const ownVersions = versions.map(({ lacks, ...version }) => ({ ...version, lacks: lacks?.map(toCopyId) }))
  models.push({ ...model, id: modelId, tenantId, versions: ownVersions })
  for (const { id, name, sells = false, points } of drafts) {
    const dimensionId = toCopyId(id)
    dimensions.push({ id: dimensionId, modelId, name, speechIds: points.map(([id]) => toCopyId(id)) })
    talkPoints.push(...points.map(([draftId, name, words, { notWords = [], algorithm = 'NLP' } = {}]): TalkPoint => {
      const id = toCopyId(draftId)
      const ruleMap = { algorithm, positiveRuleMapList: rules(id, '1', words), negativeRuleMapList: rules(id, '0', notWords) }
      return { id, modelId, dimensionId, name, isSellingPoint: sells, ruleMaps: [ruleMap] }
    }))
  }
}
Object.keys(firstDigits).forEach(tenantId => standardModels.forEach(model => addModel(tenantId, model)))

const ids = [...models, ...dimensions, ...talkPoints].map(({ id }) => id)
const twice = ids.find((id, at) => ids.indexOf(id) !== at)
if (twice)
  throw new Error(`Two entries of the models have the id ${twice}`)

export function modelsOf(tenantId: string, category?: number): Model[] {
  return models.filter(model => model.tenantId === tenantId && (!category || model.modelCategory === category))
}
/** All models of the company to which the project belongs. */
export const modelIdsIn = (estateId: string) => modelsOf(projectOf(estateId)!.tenantId).map(({ id }) => id)
export const modelOf = (id: string) => models.find(model => model.id === id)
export const talkPointOf = (id: string) => talkPoints.find(point => point.id === id)
export const pointsOf = (modelId: string) => talkPoints.filter(point => point.modelId === modelId)
/** The talk points of all models of a kind. */
export const pointsIn = (tenantId: string, category: number) => modelsOf(tenantId, category).flatMap(({ id }) => pointsOf(id))
export const sellingPointsOf = (tenantId: string) => pointsIn(tenantId, SALES).filter(({ isSellingPoint }) => isSellingPoint)

/** The dimensions of this version of the model; without a version, of the newest. */
export function dimensionsOf(modelId: string, versionValue?: string): Dimension[] {
  const lacks = modelOf(modelId)?.versions.find(version => version.versionValue === versionValue)?.lacks ?? []
  return dimensions.filter(({ id, modelId: own }) => own === modelId && !lacks.includes(id))
}
