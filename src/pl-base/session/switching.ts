import type { AppEntry } from '@/api/saas'
import { succeeded } from '@/api/endpoint'
import { tenantAndEstateByUserId, tenantAppList } from '@/api/saas'
import { navigate } from '@/kit/pages'
import { setLoginInfoSync } from '../utils/storage'
import { openWorkspace } from './login'
import { fetchLoginInfo, openEstates, tenantsIn } from './tenant'
import { enterWorkspace } from './workspace'

/** What the user may do can differ from project to project. */
async function renewLogin(): Promise<void> {
  const info = await fetchLoginInfo()
  if (succeeded(info))
    setLoginInfoSync(info.data)
}

/** Home in another project. One that refuses the user, or offers them nothing, is left again. */
async function moveTo(tenantId: string | undefined, estateIds: string[]): Promise<boolean> {
  let apps: AppEntry[] | undefined
  const entered = await enterWorkspace({
    tenantId,
    estateIds,
    async suits(estateId) {
      [apps] = await Promise.all([tenantAppList({ estateId }).then(offered => offered ?? [], () => undefined), renewLogin()])
      return Boolean(apps?.length)
    },
  })
  if (entered)
    await openWorkspace(apps!)
  else if (apps && entered === undefined)
    await navigate('/pages/noPermission/index')
  return Boolean(entered)
}

export const checkEstateAndUpdate = (estateId: string) => moveTo(undefined, [estateId])

/** Without a project the first there that lets the user in. */
export async function checkTenantAndUpdate(tenantId: string, estateId?: string): Promise<boolean> {
  if (estateId)
    return moveTo(tenantId, [estateId])
  const tenant = tenantsIn(await tenantAndEstateByUserId()).find(other => String(other.tenantId) === String(tenantId))
  return tenant !== undefined && moveTo(tenantId, openEstates(tenant))
}
