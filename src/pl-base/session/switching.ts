import type { AppEntry } from '@/api/saas'
import { succeeded } from '@/api/endpoint'
import { tenantAndEstateByUserId, tenantAppList } from '@/api/saas'
import { navigate, trackTopPage } from '@/kit/pages'
import { getEstateInfoSync, setLoginInfoSync } from '../utils/storage'
import { openWorkspace } from './login'
import { enabledIdsOf, fetchLoginInfo, tenantsIn } from './tenant'
import { enterWorkspace, whenSettled } from './workspace'

/** Enters another project and opens its home page. If the project refuses the user or offers no application, the user stays in the earlier one. */
async function switchToProject(tenantId: string | undefined, estateIds: string[]): Promise<boolean> {
  const isAwaited = trackTopPage()
  await whenSettled()
  if (!isAwaited())
    return false
  let apps: AppEntry[] | undefined
  const entered = await enterWorkspace({ tenantId, estateIds }, async (estateId) => {
    // The user's rights can differ from project to project.
    const offers = tenantAppList({ estateId }).then(offered => offered ?? [], () => undefined)
    const [offered, login] = await Promise.all([offers, fetchLoginInfo()])
    // Meanwhile the user may have gone back.
    const isHere = () => estateId === getEstateInfoSync().id
    if (succeeded(login) && isHere())
      setLoginInfoSync(login.data)
    apps = offered
    return Boolean(apps?.length) && openWorkspace(apps!, isHere)
  })
  if (apps && entered === undefined)
    await navigate('/pages/noPermission/index')
  return Boolean(entered)
}

/** Enters another project of the same tenant and opens its home page. */
export const checkEstateAndUpdate = (estateId: string) => switchToProject(undefined, [estateId])

/** Enters a project of another tenant and opens its home page. Without `estateId`, the user enters the first project of the tenant that lets them in. */
export async function checkTenantAndUpdate(tenantId: string, estateId?: string): Promise<boolean> {
  if (estateId)
    return switchToProject(tenantId, [estateId])
  const tenant = tenantsIn(await tenantAndEstateByUserId()).find(other => String(other.tenantId) === String(tenantId))
  return tenant !== undefined && switchToProject(tenantId, enabledIdsOf(tenant))
}
