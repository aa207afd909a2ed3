import type { LoginInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import type { TenantEstates } from '@/api/saas'
import { isAnswer, NO_ANSWER, succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { getEstateInfoSync, getLoginInfoSync, setLoginInfoSync } from '../utils/storage'
import { agree, arrive, atRest, doubt, inDoubt, setOut } from './agreement'
import { notePlace, restorePlace } from './place'
import { enterProject } from './project'
import { checkTenantRefusal, enterTenant, fetchLoginInfo, refusalTexts } from './tenant'

/** The user's tenants and their projects, none when the server did not say. It leaves out lists that are empty. */
export function tenantsIn(reply: Envelope<TenantEstates[]>): TenantEstates[] {
  return succeeded(reply) ? (reply.data ?? []).map(tenant => ({ ...tenant, estateList: tenant.estateList ?? [] })) : []
}

/** The projects of a tenant that let the user in. */
export function openEstates({ estateList }: TenantEstates): string[] {
  return estateList.filter(({ enable }) => Number(enable) === 1).map(({ estateId }) => String(estateId))
}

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
export async function enterWorkspace(wanted: Wanted): Promise<string | null | undefined> {
  const { tenantId = getEstateInfoSync().tenantId, estateIds, suits = async () => true } = wanted
  await atRest()
  const earlier = notePlace()
  const leavesTenant = tenantId !== undefined && (inDoubt() || String(tenantId) !== String(getLoginInfoSync().tenant?.id))
  let hasMoved = leavesTenant
  setOut()
  try {
    let reply = leavesTenant ? await moveInto(tenantId) : DONE
    for (const projectId of succeeded(reply) ? estateIds : []) {
      reply = await enterProject({ projectId })
      if (!isAnswer(reply))
        break
      if (!succeeded(reply))
        continue
      if (await suits(projectId))
        return projectId
      hasMoved = true
    }
    if (hasMoved || !isAnswer(reply)) {
      restorePlace(earlier)
      await bringServer(leavesTenant)
    }
    else {
      arrive()
    }
    return isAnswer(reply) ? undefined : null
  }
  catch (error) {
    restorePlace(earlier)
    arrive(false)
    throw error
  }
}

const DONE: Partial<Envelope> = { code: 0 }

/** Stores the user as they are known there, unless the tenant refuses them. */
async function moveInto(tenantId: string): Promise<Partial<Envelope>> {
  const entered = await enterTenant(tenantId)
  if (!succeeded(entered))
    return entered
  const info = await fetchLoginInfo()
  if (!succeeded(info))
    return info
  const refusal = checkTenantRefusal(info.data)
  if (refusal) {
    toast(refusalTexts[refusal])
    return { code: -1 }
  }
  setLoginInfoSync(info.data)
  return info
}

/** To where the app has the user. */
export async function bringServer(tenantToo = true): Promise<Partial<Envelope>> {
  const { tenant, currentEstateInfo: { id, tenantId = tenant?.id } } = getLoginInfoSync()
  setOut()
  let reply = tenantToo && tenantId ? await enterTenant(tenantId) : DONE
  if (succeeded(reply) && id)
    reply = await enterProject({ projectId: id })
  if (!succeeded(reply) || !id)
    arrive(isAnswer(reply))
  return reply
}

/** The signed-in user where the app has them; a server that has them in another tenant follows first. */
export async function fetchLoginHere(): Promise<Envelope<LoginInfo>> {
  await agree()
  const reply = await fetchLoginInfo()
  const here = getEstateInfoSync().tenantId
  const there = succeeded(reply) && reply.data.tenant?.id
  if (!here || !there || String(here) === String(there))
    return reply
  doubt()
  await agree()
  return inDoubt() ? { ...reply, code: NO_ANSWER } : fetchLoginInfo()
}
