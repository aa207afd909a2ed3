import type { StoredLogin } from '../utils/storage'
import type { LoginInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import type { TenantEstates } from '@/api/saas'
import { isAnswer, succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { getLoginInfoSync, setLoginInfoSync } from '../utils/storage'
import { combineSwitchEstate } from './project'
import { checkTenantRefusal, enterTenant, fetchLoginInfo, refusalTexts } from './tenant'

/** The user's tenants and their projects, none when the server did not say. It leaves out lists that are empty. */
export function tenantsIn(reply: Envelope<TenantEstates[]>): TenantEstates[] {
  return succeeded(reply) ? (reply.data ?? []).map(tenant => ({ ...tenant, estateList: tenant.estateList ?? [] })) : []
}

/** The projects of a tenant that let the user in. */
export const openEstates = ({ estateList }: TenantEstates) => estateList.filter(({ enable }) => Number(enable) === 1).map(({ estateId }) => String(estateId))

interface Wanted {
  /** Without one the user stays in the current tenant. */
  tenantId?: string
  /** Tried in turn; the first that lets the user in counts. */
  estateIds: string[]
  /** A last look at the project: whether it is worth staying in. */
  suits?: (estateId: string) => Promise<boolean>
}

/**
 * The one way into a tenant and a project. Gives the project that was entered. When
 * none will have the user, nothing, and they are back in the tenant and project they came from.
 * Null: the server gave no answer, so nobody has refused them.
 */
export async function enterWorkspace({ tenantId, estateIds, suits = async () => true }: Wanted): Promise<string | null | undefined> {
  const earlier = getLoginInfoSync()
  const leavesTenant = tenantId !== undefined && String(tenantId) !== String(earlier.tenant?.id)
  let hasMoved = leavesTenant
  let isAnswered = true
  if (!leavesTenant || await moveInto(tenantId)) {
    for (const projectId of estateIds) {
      const reply = await combineSwitchEstate({ projectId })
      isAnswered = isAnswer(reply)
      if (!isAnswered)
        break
      if (!succeeded(reply))
        continue
      if (await suits(projectId))
        return projectId
      hasMoved = true
    }
  }
  if (hasMoved)
    await returnTo(earlier, leavesTenant)
  return isAnswered ? undefined : null
}

/** Stores the user as they are known there, unless the tenant refuses them. */
async function moveInto(tenantId: string): Promise<boolean> {
  if (!succeeded(await enterTenant(tenantId)))
    return false
  const info = await fetchLoginInfo()
  if (!succeeded(info))
    return false
  const refusal = checkTenantRefusal(info.data)
  if (refusal)
    toast(refusalTexts[refusal])
  else
    setLoginInfoSync(info.data)
  return !refusal
}

async function returnTo({ currentEstateInfo, currentRoleInfo, ...info }: StoredLogin, tenantToo: boolean): Promise<void> {
  if (!info.tenant)
    return
  if (tenantToo)
    await enterTenant(info.tenant.id)
  setLoginInfoSync(info as LoginInfo)
  if (currentEstateInfo.id)
    await combineSwitchEstate({ projectId: currentEstateInfo.id })
}
