import type { Estate, RoleInfo } from '@/api/account'
import { succeeded, wasProcessed } from '@/api/endpoint'
import { estateSwitchLog, getEstateInfo } from '@/api/saas'
import { emit } from '@/kit/events'
import { state } from '../state'
import { customReport, updateCustomFields } from '../track'
import { logFailure } from '../utils/log'
import { getEstateInfoSync, getToken, setEstateInfoSync, setRoleInfoSync } from '../utils/storage'
import { clearBadgeRights, knowsBadgeRights, readBadgeRights } from './badgeRights'

/** Sent when the user's project changes, and when the menu behind "more" opens or closes. Nothing in the app listens to them. */
export const appEvents = {
  quietSwitchEstate: 'PL_APP_QUIET_SWITCH_ESTATE',
  applicationSwitchEstate: 'PL_APP_APPLICATION_SWITCH_ESTATE',
  pageSwitchEstate: 'PL_APP_PAGE_SWITCH_ESTATE',
  actionTabbarMore: 'PL_APP_ACTION_TABBAR_MORE',
} as const

/** Makes this project the current one in the app. */
export function setCurrentProject(estate: Estate): void {
  state.hasLaunchSwitchEstate = true
  emit(appEvents.applicationSwitchEstate, {})
  updateCustomFields({ project_id: estate.id, project_name: estate.name })
  customReport('button_click', { button_title: '切换项目' })
  if (estate.id !== getEstateInfoSync().id)
    clearBadgeRights()
  setEstateInfoSync(estate)
  estateSwitchLog({ estateId: estate.id }).catch(error => logFailure('estateSwitchLog', error))
}

/** Reads and stores the user's roles. Usage reports contain one of them: the role in the tenant, or the role in the project if there is none in the tenant. */
async function readRole(estateId: string, isNew: boolean): Promise<RoleInfo | undefined> {
  const token = getToken()
  const ask = () => getEstateInfo({ estateId })
  const first = await ask()
  const reply = wasProcessed(first) || !isNew ? first : await ask()
  // Meanwhile the user may have changed the project, or another user may have signed in.
  if (!succeeded(reply) || !reply.data || estateId !== getEstateInfoSync().id || token !== getToken())
    return
  const { tenantRole, estateRole } = reply.data
  const role = { ...tenantRole && { tenantRole }, ...estateRole && { estateRole } }
  setRoleInfoSync(role)
  const { roleCode, roleName, isOperator } = (tenantRole?.roleCode ? tenantRole : estateRole) ?? {}
  updateCustomFields({ role: roleCode, role_name: roleName, is_operator: isOperator })
  return role
}

/** Reads the user's role and rights in the project. In a new project none are known yet, so a request without an answer is sent a second time. */
export async function readRoleAndRights(): Promise<RoleInfo | undefined> {
  const { id = '' } = getEstateInfoSync()
  const rights = readBadgeRights().then(isKnown => isKnown || readBadgeRights())
  const [role] = await Promise.all([readRole(id, !knowsBadgeRights()), rights])
  return role
}
