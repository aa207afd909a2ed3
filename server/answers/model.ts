/*
 * Reads and changes the rules by which a talk point is recognised. A change takes effect at once
 * or waits on the model as a proposal, depending on the model's category.
 */
import type { Rule } from '@/api/model'
import { bySpeechId, getSysConfig, releaseV2Check, ruleMap, ruleMapPost } from '@/api/model'
import { answer, newId, refuse } from '../http'
import { APPROVED_CATEGORIES, modelOf, talkPointOf } from '../world/models'
import { isManager } from '../world/people'

const pointOf = (id: string) => talkPointOf(id) ?? refuse('没有该话术点')

answer(ruleMap, ({ speechId, hasLabel }) => pointOf(speechId).ruleMaps[Number(hasLabel)] ?? null)
answer(bySpeechId, ({ speechId }) => {
  const { id, modelCategory } = modelOf(pointOf(speechId).modelId)!
  return { id, modelCategory }
})
answer(releaseV2Check, ({ modelId }) => (modelOf(modelId) ?? refuse('没有该模型')).proposed ? 'WAIT_APPROVAL' : 'RELEASED')
answer(getSysConfig, () => ({ modelApproval: 1, modelApprovalCfg: { modelCategoryList: APPROVED_CATEGORIES } }))

answer(ruleMapPost, ({ speechId, hasLabel, positiveRuleMapList = [], negativeRuleMapList = [] }, { post }) => {
  if (!isManager(post))
    refuse('没有修改提示词的权限')
  const point = pointOf(speechId)
  const model = modelOf(point.modelId)!
  // A model holds one proposal at a time; a second would overwrite the first.
  if (model.proposed)
    refuse('模型正在审批中')
  // The rule is spread last, so a rule that has an id keeps it and only new ones get a fresh id.
  const kept = (list: Rule[]) => list.map(rule => ({ id: newId(), ...rule }))
  const rules = { ...point.ruleMaps[hasLabel], positiveRuleMapList: kept(positiveRuleMapList), negativeRuleMapList: kept(negativeRuleMapList) }
  // For these categories the rules in force stay untouched while the proposal waits.
  if (APPROVED_CATEGORIES.includes(model.modelCategory))
    model.proposed = { speechId, hasLabel, rules }
  else
    point.ruleMaps[hasLabel] = rules
  return null
})
