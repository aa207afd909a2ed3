import { succeeded } from '@/api/endpoint'
import { bySpeechId, getSysConfig, releaseV2Check } from '@/api/model'
import { getUserInfoSync } from '@/pl-base/utils/storage'

/** Whether changes to the talk point's model need an approval, and whether a change is waiting for it. If this cannot be loaded, the editor opens all the same. */
export async function fetchModelApproval(speechId: string): Promise<{ isNeeded: boolean, isPending: boolean }> {
  const model = await bySpeechId({ speechId })
  if (!succeeded(model))
    return { isNeeded: false, isPending: false }
  const { id: modelId, modelCategory } = model.data
  const [state, config] = await Promise.all([releaseV2Check({ modelId, operator: getUserInfoSync().name ?? '' }), getSysConfig()])
  const { modelApproval, modelApprovalCfg } = succeeded(config) ? config.data : {}
  return {
    isNeeded: Number(modelApproval) === 1 && Boolean(modelApprovalCfg?.modelCategoryList?.includes(modelCategory)),
    isPending: state.data === 'WAIT_APPROVAL',
  }
}
