import { succeeded } from '@/api/endpoint'
import { tenantAndEstateByUserId } from '@/api/saas'
import { toast } from '@/kit/feedback'
import { checkTenantAndUpdate } from '@/pl-base/session/login'

/** Goes home in another tenant, in its first project that lets the user in. What is not known here the sign-in flow finds out. */
export async function switchTenant(id: string): Promise<void> {
  const reply = await tenantAndEstateByUserId()
  const tenant = succeeded(reply) ? reply.data.find(({ tenantId }) => tenantId === id) : undefined
  const estate = tenant?.estateList.find(({ enable }) => Number(enable) === 1)
  if (tenant && !estate)
    toast('暂无权限')
  else
    await checkTenantAndUpdate(id, estate?.estateId)
}
