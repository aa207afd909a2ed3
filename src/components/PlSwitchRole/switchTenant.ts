import { tenantAndEstateByUserId } from '@/api/saas'
import { toast } from '@/kit/feedback'
import { checkTenantAndUpdate } from '@/pl-base/session/switching'
import { enabledIdsOf, tenantsIn } from '@/pl-base/session/tenant'

/** Opens the home page in another tenant, in the first project that the user may enter. If the tenant is missing from the list, the list may have failed to load, so it is loaded once more. */
export async function switchTenant(id: string): Promise<void> {
  const tenant = tenantsIn(await tenantAndEstateByUserId()).find(({ tenantId }) => tenantId === id)
  if (tenant && !enabledIdsOf(tenant).length)
    toast('暂无权限')
  else
    await checkTenantAndUpdate(id)
}
