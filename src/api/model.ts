import type { EssayPath } from './essay'
import { service } from './endpoint'
import { services } from './services'

/** A word by which a talk point is recognised, or ruled out. */
export interface Rule { id?: string, ruleName: string, ruleValue: string }

/** A talk point has up to two rule maps. `hasLabel` tells them apart. */
export interface RuleMap {
  /** "FTR": there are no negative rules. */
  algorithm?: string
  positiveRuleMapList?: Rule[]
  negativeRuleMapList?: Rule[]
}

/** An analysis model with its dimensions and their talk points. */
export interface Model {
  id: string
  modelName: string
  modelCategory: string
  dimensionList: { id: string, dimensionName: string, speechList: { id: string, speechName: string }[] }[]
}

export interface ModelVersions { id: string, versionList: { version: string, versionValue: string }[] }

export interface SpeechDetail extends EssayPath { id: string, modelId: string, dimensionId: string, ruleMaps: RuleMap[] }

export interface SysConfig { modelApproval: number, modelApprovalCfg?: { modelCategoryList: number[] } }

const { get, whole } = service(services.DEFAULT)
const quiet = { toast: 'none' } as const

export const ruleMap = whole.get<{ speechId: string, hasLabel: number }, RuleMap | null>('/model/rule-map', quiet)
export const ruleMapPost = whole.post<{ speechId: string, hasLabel: number } & RuleMap, null>('/model/rule-map')
/** `modelCategory`: 1 sales talk, 2 needs, 3 risk control, 4 labels. */
export const bySpeechId = whole.get<{ speechId: string }, { id: string, modelCategory: number }>('/model/detail/by-speech-id', quiet)
/** A talk point, where it belongs, and how it is recognised. */
export const fetchGetSpeechDetailApi = get<{ id: string }, SpeechDetail>('/model/speech/{id}', { ...quiet, pathValuesOnce: true })
/** "WAIT_APPROVAL" while a change of the model waits for approval. */
export const releaseV2Check = whole.post<{ modelId: string, operator: string }, string>('/model/release/v2/check', quiet)
export const getSysConfig = whole.get<undefined, SysConfig>('/sysConfig', quiet)
export const currentList = get<{ modelCategoryList: string[], enable: boolean }, Model[]>('/model/current/list')
export const simpleList = get<{ modelId: string, modelCategoryList: string[] }, ModelVersions[]>('/model/simple/list')
