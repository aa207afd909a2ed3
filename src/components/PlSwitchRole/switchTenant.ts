import { tenantAndEstateByUserId } from '@/api/saas'
import { toast } from '@/kit/feedback'
import { checkTenantAndUpdate } from '@/pl-base/session/switching'
import { openEstates, tenantsIn } from '@/pl-base/session/tenant'

/** Goes home in another tenant, in its first project that lets the user in. What is not known here the sign-in flow finds out. */
export async function switchTenant(id: string): Promise<void> {
  const tenant = tenantsIn(await tenantAndEstateByUserId()).find(({ tenantId }) => tenantId === id)
  if (tenant && !openEstates(tenant).length)
    toast('暂无权限')
  else
    await checkTenantAndUpdate(id)
}
