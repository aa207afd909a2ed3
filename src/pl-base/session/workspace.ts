import type { Place } from './place'
import type { Estate, LoginInfo, RoleInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import { isAnswer, NO_ANSWER, succeeded } from '@/api/endpoint'
import { switchProject } from '@/api/saas'
import { toast } from '@/kit/feedback'
import { beforeJump, waitHere } from '@/kit/pages'
import { get, remove, set, take } from '@/kit/storage'
import { whenQuiet } from '../http/quiet'
import { getEstateInfoSync, getLoginInfoSync, getToken, setEstateInfoSync, setLoginInfoSync } from '../utils/storage'
import { openLogin } from './leave'
import { notePlace, restorePlace } from './place'
import { readRoleAndRights, settleIn } from './project'
import { checkTenantRefusal, enterTenant, fetchLoginInfo, refusalTexts } from './tenant'

// Where the user is. The app has them in the project that is stored; the server has them in one, too, and whatever is
// sent lands there. So nothing that belongs to a project is sent before both `agree`.
//
// The life of one change: `enterWorkspace` asks the server, and the app goes along once the user is let in, with all that
// is stored about them there. Whoever is refused, gets no answer or goes back meanwhile is still where they were. Whether the
// server has them there is in doubt then, and it has to `follow` the app before anything else is sent. The same holds for
// whoever goes back to pages of another project (`returnTo`). A server that does not answer is asked again for the next
// request, also after a new start of the app.

/** The server may have the user in another project than the app has. Outlives the app's end. */
const DOUBT = '_FTR_PL_PLACE_IN_DOUBT'
const doubt = () => set(DOUBT, true)
/** Whoever is in no project yet has nothing to send to one. */
const inDoubt = () => get<boolean>(DOUBT) === true && getEstateInfoSync().id !== undefined

/** The change under way, until the server has followed. Tells in the end whether both agree. */
let change: Promise<boolean> | undefined
/** Stored beside it, for an app that is loaded anew meanwhile. As a doubt it would have other windows bring the server back. */
const UNDER_WAY = '_FTR_PL_PLACE_CHANGES'

/** At the start: how a change ended that was under way then, nobody has heard. */
export const recallChange = () => void (take(UNDER_WAY) && doubt())

async function finish(asked?: Promise<unknown>): Promise<boolean> {
  try {
    await asked
    // Another window that has started meanwhile may have brought the server back.
    if (asked && !get(UNDER_WAY))
      doubt()
    return await follow()
  }
  catch {
    doubt()
    return false
  }
  finally {
    change = undefined
    remove(UNDER_WAY)
  }
}

/** What belongs to a project waits for this, else it could land in another one. False: the server did not follow. */
export function agree(): true | Promise<boolean> {
  if (!change && !inDoubt())
    return true
  change ??= finish()
  return change.then(isDone => isDone && agree())
}

/** Brings the server to where the app has the user, also when they go back somewhere else meanwhile. */
async function follow(): Promise<boolean> {
  if (!inDoubt())
    return true
  // What was still meant for the other project is there by then.
  await whenQuiet()
  const { id } = getEstateInfoSync()
  const isHere = () => id === getEstateInfoSync().id
  const entered = id && await ask({ estateIds: [id] }, isHere)
  if (!isHere())
    return follow()
  if (entered)
    readRoleAndRights()
  // They may not work there any more: the login page leads on to where they may.
  if (entered === undefined && getToken()) {
    setEstateInfoSync()
    openLogin()
  }
  return Boolean(entered)
}

/** The user has gone back to pages of this place: they are there at once, and the server follows. */
export function returnTo(place: Place): void {
  if (!getToken())
    return
  restorePlace(place)
  doubt()
  agree()
}

interface Wanted {
  /** Without one the user stays in the current tenant. */
  tenantId?: string
  /** Tried in turn; the first that lets the user in counts. */
  estateIds: string[]
  appId?: string
  /** Hears the last answer where none was entered. */
  refused?: (reply: Partial<Envelope>) => void
}

/** The project that was entered. Undefined: none will have the user. Null: the server gave no answer, or nobody waits for it any more. */
type Entered = Promise<string | null | undefined>

const DONE: Partial<Envelope> = { code: 0 }

/** The server first, and with its word the app. */
async function ask({ tenantId = getEstateInfoSync().tenantId, estateIds, appId, refused }: Wanted, isAwaited: () => boolean): Entered {
  /** Once nobody waits any more, no answer counts. */
  const hear = <T>(asked: Promise<Partial<Envelope<T>>>) => asked.then(reply => isAwaited() ? reply : {})
  const isOther = tenantId !== undefined && String(tenantId) !== String(getLoginInfoSync().tenant?.id)
  const login = isOther ? await hear(enterAs(tenantId)) : undefined
  let reply: Partial<Envelope> = login ?? (tenantId && inDoubt() ? await enterTenant(tenantId) : DONE)
  for (const projectId of succeeded(reply) ? estateIds : []) {
    reply = await hear(switchProject({ projectId, appId }))
    if (succeeded(reply)) {
      if (login)
        setLoginInfoSync(login.data!)
      settleIn({ ...reply.data as Estate, id: projectId })
      remove(DOUBT)
      return projectId
    }
    if (!isAnswer(reply))
      break
  }
  if (isOther || !isAnswer(reply))
    doubt()
  refused?.(reply)
  return isAnswer(reply) ? undefined : null
}

/** The user as they are known in that tenant, unless it refuses them. */
async function enterAs(tenantId: string): Promise<Partial<Envelope<LoginInfo>>> {
  const entered = await enterTenant(tenantId)
  const info = succeeded(entered) ? await fetchLoginInfo() : entered as Envelope<LoginInfo>
  const refusal = succeeded(info) && checkTenantRefusal(info.data)
  if (!refusal)
    return info
  toast(refusalTexts[refusal])
  return { code: -1 }
}

/** One change after another. What has waited for the last one goes out in between. */
function move(wanted: Wanted, isAwaited: () => boolean): Entered {
  if (change)
    return change.then(whenQuiet).then(() => move(wanted, isAwaited))
  set(UNDER_WAY, true)
  const asked = ask(wanted, isAwaited)
  change = finish(asked)
  return asked
}

/** Until a project just entered has been looked at, or left again, the pages are still those of the one before. */
let arrival: Promise<void> | undefined

/** Before somebody goes elsewhere: nobody moves any more, and what was sent from here is there, unless that takes too long. */
export async function whenSettled(): Promise<void> {
  const last = arrival
  await change
  await last
  await whenQuiet()
  if (change || arrival !== last)
    return whenSettled()
}

/**
 * The one way into a tenant and a project. Whoever enters none is where they came from.
 * `suits` takes a last look at the project: whether it is worth staying in.
 */
export async function enterWorkspace(wanted: Wanted, suits = async (_estateId: string) => true): Entered {
  // Who signs in comes from nowhere, and goes on whatever they press.
  const isAwaited = getEstateInfoSync().id ? waitHere() : () => true
  const earlier = notePlace()
  const entered = await move(wanted, isAwaited)
  if (!entered)
    return entered
  let arrive = () => {}
  arrival = new Promise(resolve => arrive = resolve)
  const stop = beforeJump(() => {
    if (isAwaited())
      return
    stop()
    returnTo(earlier)
    arrive()
  })
  let isSuited = false
  try {
    await readRoleAndRights()
    isSuited = await suits(entered)
  }
  finally {
    stop()
    if (!isSuited && isAwaited())
      returnTo(earlier)
    arrive()
  }
  if (!isAwaited())
    return null
  if (isSuited)
    return entered
  const estateIds = wanted.estateIds.slice(wanted.estateIds.indexOf(entered) + 1)
  return estateIds.length ? enterWorkspace({ ...wanted, estateIds }, suits) : undefined
}

type SwitchResult = Envelope<{ estateInfo?: Estate, estateRole?: RoleInfo }>

/** Another project of the tenant, for all pages that are open. */
export async function combineSwitchEstate({ projectId, appId }: { projectId: string, appId?: string }): Promise<SwitchResult> {
  const { id } = getEstateInfoSync()
  const isOpen = waitHere()
  const isAwaited = () => isOpen() && id === getEstateInfoSync().id
  let refusal: Partial<Envelope> = {}
  await whenSettled()
  const entered = isAwaited() && await move({ estateIds: [projectId], appId, refused: reply => refusal = reply }, isAwaited)
  if (!entered)
    return { code: refusal.code ?? NO_ANSWER, msg: refusal.msg, data: {} }
  const estateRole = await readRoleAndRights()
  return { code: '0', data: { estateInfo: getEstateInfoSync() as Estate, estateRole } }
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
