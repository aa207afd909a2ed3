import type { Me } from '../../account/sessions'
import { modelApprovalAgree, modelApprovalReject, modelModelApproval } from '@/api/modelApproval'
import { projectName } from '../../account/organization'
import { adminsOf, personOf } from '../../account/people'
import { answer, refuse } from '../../core/http'
import { formatTimestamp } from '../../core/texts'
import { decide, modelApprovals } from '../modelApprovals'
import { modelOf } from '../models'

function approvalFor({ userId }: Me, id: string) {
  const approval = modelApprovals.find(approval => approval.id === id) ?? refuse('该审批不存在')
  const model = modelOf(approval.modelId)!
  return adminsOf(model.tenantId).some(({ id }) => id === userId) ? { approval, model } : refuse('没有审批的权限')
}

answer(modelModelApproval, ({ modelApprovalId }, me) => {
  const { approval, model: { modelCategory, modelName } } = approvalFor(me, modelApprovalId)
  const { name, avatar } = personOf(approval.userId)!
  return {
    approvalSourceUser: { name, avatar },
    modelCategory,
    modelName,
    estateName: projectName(approval.estateId),
    createTime: formatTimestamp(approval.createTime),
    operateContents: approval.changes.map(operateContent => ({ operateContent })),
    status: { waiting: 1, accepted: 2, rejected: 3 }[approval.state],
  }
})

for (const [endpoint, state] of [[modelApprovalAgree, 'accepted'], [modelApprovalReject, 'rejected']] as const) {
  answer(endpoint, ({ modelApprovalId }, me) => {
    const { approval, model } = approvalFor(me, modelApprovalId)
    if (approval.state !== 'waiting')
      refuse('该审批已处理')
    decide(approval, model, state)
    return null
  })
}
