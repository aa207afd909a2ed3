import type { Condition, CustomerFilter } from '@/api/analytics'
import { setCommonCache } from '@/api/portraitCache'
import { withLoading } from '@/kit/feedback'
import { navigate } from '@/kit/pages'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { TIME_CODE } from './scope'

/** The period as a condition; both books of names read it. */
function timeCondition(values: string[]): Condition {
  const [code, name] = [TIME_CODE, '时间筛选']
  return { fieldCode: code, filedCode: code, fieldName: name, filed: name, field: name, fieldFormat: 5, isChange: true, values }
}

/** Opens the portrait of the customers behind the figures. */
export async function openPortrait({ groupId, tempCondition: { groupIds, conditions } }: CustomerFilter, period: { id: string, dates: string[] }): Promise<void> {
  const owner = { tenantId: getUserInfoSync().tenant.id, estateId: getEstateInfoSync().id, currentUserId: getUserInfoSync().id }
  const others = conditions.filter(({ fieldCode }) => fieldCode !== TIME_CODE)
  const record = {
    ...owner,
    title: 'Lumen',
    groupId: groupId || groupIds[0] || 0,
    tempCondition: { groupIds: groupIds.length ? groupIds : [0], conditions: [...others, timeCondition(period.id === '4' ? [] : period.dates)] },
    actionInfo: { fieldFormat: -1, fieldCode: 'xxx', fieldName: 'Lumen', values: [] },
  }
  const { key } = await withLoading(setCommonCache({ ...owner, cacheStr: JSON.stringify(record) }))
  await navigate('/plapp-customer/portrait/index', { key, type: 'lumen' })
}
