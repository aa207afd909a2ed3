import type { Place } from './place'
import type { LoginInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import { isAnswer, NO_ANSWER, succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { beforeJump, pageStack } from '@/kit/pages'
import { getEstateInfoSync, getLoginInfoSync, setLoginInfoSync } from '../utils/storage'
import { agree, arrive, atRest, doubt, inDoubt, setOut } from './agreement'
import { notePlace, restorePlace, standing, stayAt } from './place'
import { enterProject } from './project'
import { checkTenantRefusal, enterTenant, fetchLoginInfo, refusalTexts } from './tenant'

interface Wanted {
  /** Without one the user stays in the current tenant. */
  tenantId?: string
  /** Tried in turn; the first that lets the user in counts. */
  estateIds: string[]
  /** A last look at the project: whether it is worth staying in. */
  suits?: (estateId: string) => Promise<boolean>
}

/** The change that the user waits for: where it began, and above how many pages. */
let awaited: { earlier: Place, depth: number } | undefined

/** Whoever leaves the page does not wait any more, and stays where they are. */
beforeJump(({ kind }) => {
  if (kind !== 'back' || !awaited || pageStack().length > awaited.depth)
    return
  stayAt(awaited.earlier)
  doubt()
})

/**
 * The one way into a tenant and a project. Gives the project that was entered. When
 * none will have the user, nothing, and they are back in the tenant and project they came from.
 * Null: the server gave no answer, or nobody waits for it any more; nobody has refused them.
 */
export async function enterWorkspace(wanted: Wanted): Promise<string | null | undefined> {
  const { tenantId = getEstateInfoSync().tenantId, estateIds, suits = async () => true } = wanted
  await atRest()
  const earlier = notePlace()
  const stands = standing()
  const leavesTenant = tenantId !== undefined && (inDoubt() || String(tenantId) !== String(getLoginInfoSync().tenant?.id))
  let hasMoved = leavesTenant
  // Who signs in comes from nowhere.
  awaited = getEstateInfoSync().id ? { earlier, depth: pageStack().length } : undefined
  setOut()
  try {
    let reply = leavesTenant ? await moveInto(tenantId, stands) : DONE
    for (const projectId of succeeded(reply) ? estateIds : []) {
      reply = await enterProject({ projectId }, stands)
      if (!isAnswer(reply))
        break
      if (!succeeded(reply))
        continue
      const isSuited = await suits(projectId)
      if (!stands())
        break
      if (isSuited)
        return projectId
      hasMoved = true
    }
    if (!stands()) {
      // Over what this change has stored meanwhile.
      stayAt()
      await bringServer()
      return null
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
    if (stands())
      restorePlace(earlier)
    arrive(false)
    throw error
  }
  finally {
    awaited = undefined
  }
}

const DONE: Partial<Envelope> = { code: 0 }

/** Stores the user as they are known there, unless the tenant refuses them. */
async function moveInto(tenantId: string, stands: () => boolean): Promise<Partial<Envelope>> {
  const entered = await enterTenant(tenantId)
  if (!succeeded(entered))
    return entered
  const info = await fetchLoginInfo()
  if (!succeeded(info))
    return info
  if (!stands())
    return {}
  const refusal = checkTenantRefusal(info.data)
  if (refusal) {
    toast(refusalTexts[refusal])
    return { code: -1 }
  }
  setLoginInfoSync(info.data)
  return info
}

/** To where the app has the user, also when they go back somewhere else meanwhile. */
export async function bringServer(tenantToo = true): Promise<Partial<Envelope>> {
  const stands = standing()
  const { tenant, currentEstateInfo: { id, tenantId = tenant?.id } } = getLoginInfoSync()
  setOut()
  let reply = tenantToo && tenantId ? await enterTenant(tenantId) : DONE
  if (succeeded(reply) && id)
    reply = await enterProject({ projectId: id }, stands)
  if (!stands())
    return bringServer()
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
