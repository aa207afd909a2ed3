import type { Picture } from './account'
import { service } from './endpoint'
import { services } from './services'

/** A word that counts for a talk point, or against it. */
export interface Rule {
  /** Absent until the server has stored it. */
  id?: string
  ruleName: string
  ruleValue: string
}

export interface RuleMap {
  algorithm: string
  positiveRuleMapList: Rule[]
  negativeRuleMapList: Rule[]
}

/** An analysis model with its dimensions and their talk points. */
export interface Model {
  id: string
  modelName: string
  modelCategory: string
  dimensionList: { id: string, dimensionName: string, speechList: { id: string, speechName: string }[] }[]
}

export interface ModelVersions { id: string, versionList: { version: string, versionValue: string }[] }

/** What a colleague says well at a talk point. */
export interface Essay {
  id: string
  essay: string
  essayType: number
  user: { name: string, avatar?: Picture }
}

const { get, post } = service(services.DEFAULT)

/** Each talk point has two maps; `hasLabel`, 0 or 1, names one. */
export const ruleMap = get<{ speechId: string, hasLabel: number }, RuleMap>('/model/rule-map', { toast: 'none' })
export const ruleMapPost = post<{ speechId: string, hasLabel: number } & Omit<RuleMap, 'algorithm'>, null>('/model/rule-map')
/** "WAIT_APPROVAL": a change of the model is waiting to be approved. */
export const releaseV2Check = post<{ modelId: string, operator: string }, string>('/model/release/v2/check', { toast: 'none' })
export const currentList = get<{ modelCategoryList: string[], enable: boolean }, Model[]>('/model/current/list')
export const simpleList = get<{ modelId: string, modelCategoryList: string[] }, ModelVersions[]>('/model/simple/list')
export const essayCollectBySpeech = get<{ speechId: string }, Essay[]>('/essayCollect/by-speech')
