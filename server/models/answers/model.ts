import type { Me } from '../../account/sessions'
import type { Rule } from '@/api/model'
import { bySpeechId, currentList, fetchGetSpeechDetailApi, getSysConfig, releaseV2Check, ruleMap, ruleMapPost, simpleList } from '@/api/model'
import { isManager } from '../../account/people'
import { answer, newId, refuse } from '../../core/http'
import { pathOf } from '../../scripts/essays'
import { proposeRules } from '../modelApprovals'
import { APPROVED_CATEGORIES, dimensionsOf, modelsOf, talkPointOf } from '../models'

/** Each company has its own models. */
const modelFor = ({ tenantId }: Me, id: string) => modelsOf(tenantId).find(model => model.id === id) ?? refuse('该模型不存在')
function pointFor(me: Me, id: string) {
  const point = talkPointOf(id) ?? refuse('该话术点不存在')
  return { point, model: modelFor(me, point.modelId) }
}

answer(ruleMap, ({ speechId, hasLabel }, me) => pointFor(me, speechId).point.ruleMaps[Number(hasLabel)] ?? null)
answer(bySpeechId, ({ speechId }, me) => {
  const { id, modelCategory } = pointFor(me, speechId).model
  return { id, modelCategory }
})
answer(fetchGetSpeechDetailApi, ({ id }, me) => {
  const { modelId, dimensionId, ruleMaps } = pointFor(me, id).point
  return { id, modelId, dimensionId, ruleMaps: ruleMaps.flatMap(rules => rules ?? []), ...pathOf(id) }
})
answer(simpleList, ({ modelId }, { tenantId }) => modelsOf(tenantId)
  .filter(({ id }) => !modelId || id === modelId)
  .map(({ id, versions }) => ({ id, versionList: versions.map(({ version, versionValue }) => ({ version, versionValue })) })))
answer(currentList, ({ modelCategoryList }, { tenantId }) => {
  const categories = String(modelCategoryList).split(',')
  const chosen = modelsOf(tenantId).filter(({ modelCategory }) => categories.includes(String(modelCategory)))
  return chosen.map(({ id, modelName, modelCategory }) => ({
    id,
    modelName,
    modelCategory: String(modelCategory),
    dimensionList: dimensionsOf(id).map(({ id, name, speechIds }) => ({
      id,
      dimensionName: name,
      speechList: speechIds.map(id => ({ id, speechName: talkPointOf(id)!.name })),
    })),
  }))
})
answer(releaseV2Check, ({ modelId }, me) => modelFor(me, modelId).proposed ? 'WAIT_APPROVAL' : 'RELEASED')
answer(getSysConfig, () => ({ modelApproval: 1, modelApprovalCfg: { modelCategoryList: APPROVED_CATEGORIES } }))

answer(ruleMapPost, ({ speechId, hasLabel, positiveRuleMapList = [], negativeRuleMapList = [] }, me) => {
  if (!isManager(me))
    refuse('没有修改提示词的权限')
  const { point, model } = pointFor(me, speechId)
  if (model.proposed)
    refuse('模型正在审批中')
  const withIds = (list: Rule[]) => list.map(rule => ({ id: newId(), ...rule }))
  const rules = {
    ...point.ruleMaps[hasLabel],
    positiveRuleMapList: withIds(positiveRuleMapList),
    negativeRuleMapList: withIds(negativeRuleMapList),
  }
  if (APPROVED_CATEGORIES.includes(model.modelCategory))
    proposeRules(model, { speechId, hasLabel, rules }, me.userId, me.estateId)
  else
    point.ruleMaps[hasLabel] = rules
  return null
})
