import type { Estate, RoleInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import { isAnswer, NO_ANSWER, succeeded } from '@/api/endpoint'
import { estateSwitchLog, getEstateInfo, switchProject } from '@/api/saas'
import { emit } from '@/kit/events'
import { state } from '../state'
import { customReport, updateCustomFields } from '../track'
import { logFailure } from '../utils/log'
import { getEstateInfoSync, setEstateInfoSync, setRoleInfoSync } from '../utils/storage'
import { arrive, setOut } from './agreement'
import { dropBadgeRights, readBadgeRights } from './badgeRights'
import { standing } from './place'

/** Events for pages that follow the user's moves between tenants and projects. */
export const appEvents = {
  quietSwitchEstate: 'PL_APP_QUIET_SWITCH_ESTATE',
  applicationSwitchEstate: 'PL_APP_APPLICATION_SWITCH_ESTATE',
  pageSwitchEstate: 'PL_APP_PAGE_SWITCH_ESTATE',
  actionTabbarMore: 'PL_APP_ACTION_TABBAR_MORE',
} as const

function afterSwitch(estate: Estate): void {
  state.hasLaunchSwitchEstate = true
  emit(appEvents.applicationSwitchEstate, {})
  updateCustomFields({ project_id: estate.id, project_name: estate.name })
  customReport('button_click', { button_title: '切换项目' })
  estateSwitchLog({ estateId: estate.id }).catch(error => logFailure('estateSwitchLog', error))
}

/** The tenant's role counts before the project's. */
async function readRole(estateId: string, isNew: boolean): Promise<RoleInfo | undefined> {
  const ask = () => getEstateInfo({ estateId })
  const first = await ask()
  const reply = isAnswer(first) || !isNew ? first : await ask()
  // By then the user may have gone on to another one.
  if (!succeeded(reply) || !reply.data || estateId !== getEstateInfoSync().id)
    return
  const { tenantRole, estateRole } = reply.data
  const role = { ...tenantRole && { tenantRole }, ...estateRole && { estateRole } }
  setRoleInfoSync(role)
  const { roleCode, roleName, isOperator } = (tenantRole?.roleCode ? tenantRole : estateRole) ?? {}
  updateCustomFields({ role: roleCode, role_name: roleName, is_operator: isOperator })
  return role
}

type SwitchResult = Envelope<{ estateInfo?: Estate, estateRole?: RoleInfo }>

/** Enters a project and stores it with the user's role there. Never rejects. What comes of a failure is up to the caller. */
export async function enterProject(wanted: { projectId: string, appId?: string }, stands = standing()): Promise<SwitchResult> {
  setOut()
  // A broken server may answer nothing at all.
  const { code = NO_ANSWER, msg, data: estateInfo }: Partial<Envelope<Estate>> = await switchProject(wanted) ?? {}
  if (!succeeded({ code }))
    return { code, msg, data: {} }
  if (!stands())
    return { code: NO_ANSWER, data: {} }
  if (estateInfo)
    afterSwitch(estateInfo)
  const isNew = estateInfo?.id !== getEstateInfoSync().id
  if (isNew)
    dropBadgeRights()
  setEstateInfoSync(estateInfo ?? {})
  arrive()
  // What the user may do in another project is not known yet: one lost answer must not decide it.
  const rights = readBadgeRights().then(isKnown => isKnown || readBadgeRights())
  const [estateRole] = await Promise.all([estateInfo && readRole(estateInfo.id, isNew), rights])
  return { code, msg, data: { estateInfo, estateRole } }
}

/** Another project of the tenant. Who is refused stays where they were. */
export async function combineSwitchEstate(wanted: { projectId: string, appId?: string }): Promise<SwitchResult> {
  const reply = await enterProject(wanted)
  if (!succeeded(reply))
    arrive(isAnswer(reply))
  return reply
}
