import type { LoginInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import type { TenantEstates } from '@/api/saas'
import { switchTenant, userInfo } from '@/api/account'
import { NO_ANSWER, succeeded } from '@/api/endpoint'
import { customReport, updateCustomFields } from '../track'
import { getRoleInfoSync, getToken } from '../utils/storage'

/** Why a tenant refuses the user; the numbers are the types of the no-access page. */
export enum Refusal { none, noTenant, userDisabled, tenantDisabled }

export function checkTenantRefusal({ tenant }: Pick<Partial<LoginInfo>, 'tenant'>): Refusal {
  if (!tenant?.id)
    return Refusal.noTenant
  if (tenant.status === 0)
    return Refusal.tenantDisabled
  return tenant.userStatus === 0 ? Refusal.userDisabled : Refusal.none
}

export const refusalTexts = {
  [Refusal.noTenant]: '当前消息没有租户',
  [Refusal.userDisabled]: '当前消息下租户没有角色',
  [Refusal.tenantDisabled]: '当前消息下租户被禁用或者租户下用户被禁用',
}

/** Reads the data of the signed-in user from the server. */
export async function fetchLoginInfo(): Promise<Envelope<LoginInfo>> {
  const token = getToken()
  const reply = await userInfo()
  // By now another user may have signed in.
  if (token !== getToken())
    return { ...reply, code: NO_ANSWER }
  if (succeeded(reply) && reply.data) {
    const { userinfo, tenant, role } = reply.data
    const { tenantRole, estateRole } = getRoleInfoSync()
    const { roleCode, roleName, isOperator } = [tenantRole, estateRole].find(stored => stored?.roleName) ?? role ?? {}
    updateCustomFields({
      u_id: userinfo.id,
      user_name: userinfo.name,
      user_phone: userinfo.phone,
      renter_id: tenant?.id,
      renter_name: tenant?.name,
      role: roleCode,
      role_name: roleName,
      is_operator: isOperator,
    })
    customReport('button_click', { button_title: '启动APP' })
  }
  return reply
}

/** Enters only the tenant. `enterWorkspace` also enters one of its projects. */
export async function enterTenant(tenantId: string): Promise<Envelope> {
  const reply = await switchTenant({ tenantId })
  if (succeeded(reply) && reply.data) {
    updateCustomFields({ renter_id: reply.data.id, renter_name: reply.data.name })
    customReport('button_click', { button_title: '切换租户' })
  }
  return reply
}

/** The user's tenants with their projects. Empty if the request has failed. Servers leave out an empty `estateList`; here it is always a list. */
export function tenantsIn(reply: Envelope<TenantEstates[]>): TenantEstates[] {
  return succeeded(reply) ? (reply.data ?? []).map(tenant => ({ ...tenant, estateList: tenant.estateList ?? [] })) : []
}

/** The ids of the tenant's projects that the user can enter. */
export function enabledIdsOf({ estateList }: TenantEstates): string[] {
  return estateList.filter(({ enable }) => Number(enable) === 1).map(({ estateId }) => String(estateId))
}
