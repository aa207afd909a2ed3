import type { StoredLogin } from '../utils/storage'
import type { LoginInfo } from '@/api/account'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { getLoginInfoSync, setLoginInfoSync } from '../utils/storage'
import { combineSwitchEstate } from './project'
import { checkTenantRefusal, enterTenant, fetchLoginInfo, refusalTexts } from './tenant'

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
 */
export async function enterWorkspace({ tenantId, estateIds, suits = async () => true }: Wanted): Promise<string | undefined> {
  const earlier = getLoginInfoSync()
  const leavesTenant = tenantId !== undefined && String(tenantId) !== String(earlier.tenant?.id)
  let hasMoved = leavesTenant
  if (!leavesTenant || await moveInto(tenantId)) {
    for (const projectId of estateIds) {
      if (!succeeded(await combineSwitchEstate({ projectId })))
        continue
      if (await suits(projectId))
        return projectId
      hasMoved = true
    }
  }
  if (hasMoved)
    await returnTo(earlier, leavesTenant)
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
