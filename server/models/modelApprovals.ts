import type { Model } from './modelOutline'
import type { Rule, RuleMap } from '@/api/model'
import { adminsOf, personOf } from '../account/people'
import { card, openButton, rows } from '../chat/cards'
import { notify } from '../chat/notify'
import { talkPointOf } from './modelOutline'

/** A change of the words by which a model recognises a talk point. An administrator has to approve it. */
export interface ModelApproval {
  id: string
  modelId: string
  userId: string
  /** The project in which the user made the change. */
  estateId: string
  createTime: number
  changes: string[]
  state: 'waiting' | 'accepted' | 'rejected'
}

export const modelApprovals: ModelApproval[] = []

function difference(kind: string, before: Rule[] = [], after: Rule[] = []): string[] {
  const without = (list: Rule[], other: Rule[]) => list
    .filter(({ ruleName }) => !other.some(rule => rule.ruleName === ruleName))
    .map(({ ruleName }) => `“${ruleName}”`)
    .join('、')
  const [added, removed] = [without(after, before), without(before, after)]
  return [added && `新增${kind}${added}`, removed && `删除${kind}${removed}`].filter(Boolean)
}

function changesOf({ speechId, hasLabel, rules }: NonNullable<Model['proposed']>): string[] {
  const { name, ruleMaps } = talkPointOf(speechId)!
  const { positiveRuleMapList, negativeRuleMapList }: RuleMap = ruleMaps[hasLabel] ?? {}
  const changes = [
    ...difference('提示词', positiveRuleMapList, rules.positiveRuleMapList),
    ...difference('负向提示词', negativeRuleMapList, rules.negativeRuleMapList),
  ]
  return (changes.length ? changes : ['调整提示词']).map(change => `${name}：${change}`)
}

/** Proposes new rules for a model. The old rules stay in use until an administrator has approved the change. */
export function proposeRules(model: Model, proposed: NonNullable<Model['proposed']>, userId: string, estateId: string): void {
  model.proposed = proposed
  const id = String(9501 + modelApprovals.length)
  modelApprovals.push({
    id,
    modelId: model.id,
    userId,
    estateId,
    createTime: Date.now(),
    changes: changesOf(proposed),
    state: 'waiting',
  })
  const about = rows({ 申请人: personOf(userId)!.name, 模型: model.modelName })
  const button = openButton('去审批', '/plapp-aicard/messagepage/templateApprove', { modelApprovalId: id })
  notify(adminsOf(model.tenantId), card(2, '模版审批申请', about, [button], estateId))
}

export function decide(approval: ModelApproval, model: Model, state: 'accepted' | 'rejected'): void {
  const { speechId, hasLabel, rules } = model.proposed!
  approval.state = state
  delete model.proposed
  if (state === 'accepted')
    talkPointOf(speechId)!.ruleMaps[hasLabel] = rules
  const title = `模版审批${state === 'accepted' ? '已通过' : '被驳回'}`
  notify([{ id: approval.userId }], card(2, title, rows({ 模型: model.modelName, 变更: approval.changes.join('；').slice(0, 100) }), [], approval.estateId))
}
