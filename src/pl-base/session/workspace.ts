import type { WorkspaceSnapshot } from './workspaceSnapshot'
import type { Estate, LoginInfo, RoleInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import { NO_ANSWER, succeeded, wasProcessed } from '@/api/endpoint'
import { switchProject } from '@/api/saas'
import { toast } from '@/kit/feedback'
import { beforeJump, trackTopPage } from '@/kit/pages'
import { get, remove, set, take } from '@/kit/storage'
import { waitForRequests } from '../http/quiet'
import { getEstateInfoSync, getLoginInfoSync, getToken, setEstateInfoSync, setLoginInfoSync } from '../utils/storage'
import { openLogin } from './leave'
import { readRoleAndRights, setCurrentProject } from './project'
import { checkTenantRefusal, enterTenant, fetchLoginInfo, refusalTexts } from './tenant'
import { restoreSnapshot, takeSnapshot } from './workspaceSnapshot'

// The project that the user works in. The app stores one, and the server has one for the same login: every request goes to
// the project that the server has. So nothing that belongs to a project is sent before both are in the same one (`whenInSync`).
//
// How a change works: `enterWorkspace` asks the server. Once the server lets the user in, the app stores the new project, and
// the user's role and rights there. If the server refuses or does not answer, or if the user goes back meanwhile, the app stays
// in the earlier project. The server may then be in the wrong project. This is marked as out of sync, and `syncServer` brings
// the server back before anything else is sent. The same happens when the user goes back to pages of another project
// (`returnToProject`). If the server does not answer, the app asks again before the next request, also after a restart.
//
// To change the project, call the function that leads where the user wants to be:
//   on the same page, which then belongs to the new project       `combineSwitchEstate`
//   on the home page of another project of the same tenant        `checkEstateAndUpdate` in `switching.ts`
//   on the home page of another tenant's project                  `checkTenantAndUpdate` in `switching.ts`
//   on one page of another project, from which "back" leads here  `openInOtherProject` in `otherProject.ts`
// All others, such as `enterWorkspace` and `enterTenant`, are steps of these four and of the sign-in.

/** True if the server may have the user in another project than the app. Stored, so that this is still known after a restart. */
const OUT_OF_SYNC = '_FTR_PL_PLACE_IN_DOUBT'
const markOutOfSync = () => set(OUT_OF_SYNC, true)
/** False until the user has entered a project, because nothing is sent to a project before that. */
const isOutOfSync = () => get<boolean>(OUT_OF_SYNC) === true && getEstateInfoSync().id !== undefined

/** The change that is under way. Resolves at its end, with true if app and server are in the same project. */
let change: Promise<boolean> | undefined
/** Stored while a change is under way, so that the app knows after a reload that the change was interrupted. `OUT_OF_SYNC` would not do: other windows see it, too, and would undo the change while it is under way. */
const UNDER_WAY = '_FTR_PL_PLACE_CHANGES'

/** Called at the start of the app. If the app ended during a change, it cannot know whether the server has made that change. */
export const recoverInterruptedChange = () => void (take(UNDER_WAY) && markOutOfSync())

async function finishChange(entry?: Promise<unknown>): Promise<boolean> {
  try {
    await entry
    // A window that has started meanwhile has taken this mark for a change that was interrupted, and may have undone the change on the server.
    if (entry && !get(UNDER_WAY))
      markOutOfSync()
    return await syncServer()
  }
  catch {
    markOutOfSync()
    return false
  }
  finally {
    change = undefined
    remove(UNDER_WAY)
  }
}

/** Every request that belongs to a project waits for this, or it could be sent to another project. Resolves with false if the server did not follow. */
export function whenInSync(): true | Promise<boolean> {
  if (!change && !isOutOfSync())
    return true
  change ??= finishChange()
  return change.then(isDone => isDone && whenInSync())
}

/** Makes the server enter the app's project. If the user goes back to yet another project meanwhile, the server enters that one. */
async function syncServer(): Promise<boolean> {
  if (!isOutOfSync())
    return true
  // Requests that were meant for the server's present project must be answered first.
  await waitForRequests()
  const { id } = getEstateInfoSync()
  const isHere = () => id === getEstateInfoSync().id
  const entered = id && await tryEnter({ estateIds: [id] }, isHere)
  if (!isHere())
    return syncServer()
  if (entered)
    readRoleAndRights()
  // The user can no longer work in this project. The login page then opens a project that accepts the user.
  if (entered === undefined && getToken()) {
    setEstateInfoSync()
    openLogin()
  }
  return Boolean(entered)
}

/** Brings the user back to an earlier project: the app changes to it at once, and the server follows. */
export function returnToProject(snapshot: WorkspaceSnapshot): void {
  if (!getToken())
    return
  restoreSnapshot(snapshot)
  markOutOfSync()
  whenInSync()
}

interface Target {
  /** Without one the user stays in the current tenant. */
  tenantId?: string
  /** Tried one after another, until a project accepts the user. */
  estateIds: string[]
  appId?: string
  /** Called with the server's last answer if no project could be entered. */
  refused?: (reply: Partial<Envelope>) => void
}

/** The id of the project that was entered. Undefined: each project refuses the user or is not suitable. Null: the server did not answer, or the user no longer waits. */
type Entered = Promise<string | null | undefined>

const DONE: Partial<Envelope> = { code: 0 }

/** Asks the server to enter one of the projects. Once the server agrees, the app enters it, too. */
async function tryEnter({ tenantId = getEstateInfoSync().tenantId, estateIds, appId, refused }: Target, isAwaited: () => boolean): Entered {
  /** Ignores the answer if the user no longer waits for it. */
  const ignoreIfLate = <T>(request: Promise<Partial<Envelope<T>>>) => request.then(reply => isAwaited() ? reply : {})
  const isOther = tenantId !== undefined && String(tenantId) !== String(getLoginInfoSync().tenant?.id)
  const login = isOther ? await ignoreIfLate(signInToTenant(tenantId)) : undefined
  let reply: Partial<Envelope> = login ?? (tenantId && isOutOfSync() ? await enterTenant(tenantId) : DONE)
  for (const projectId of succeeded(reply) ? estateIds : []) {
    reply = await ignoreIfLate(switchProject({ projectId, appId }))
    if (succeeded(reply)) {
      if (login)
        setLoginInfoSync(login.data!)
      setCurrentProject({ ...reply.data as Estate, id: projectId })
      remove(OUT_OF_SYNC)
      return projectId
    }
    if (!wasProcessed(reply))
      break
  }
  if (isOther || !wasProcessed(reply))
    markOutOfSync()
  refused?.(reply)
  return wasProcessed(reply) ? undefined : null
}

/** Enters the tenant, and returns the user's data there. If the tenant refuses the user, a message shows the reason. */
async function signInToTenant(tenantId: string): Promise<Partial<Envelope<LoginInfo>>> {
  const entered = await enterTenant(tenantId)
  const info = succeeded(entered) ? await fetchLoginInfo() : entered as Envelope<LoginInfo>
  const refusal = succeeded(info) && checkTenantRefusal(info.data)
  if (!refusal)
    return info
  toast(refusalTexts[refusal])
  return { code: -1 }
}

/** Makes one change after another. Requests that have waited for the last change are sent before the next one begins. */
function enterInTurn(target: Target, isAwaited: () => boolean): Entered {
  if (change)
    return change.then(waitForRequests).then(() => enterInTurn(target, isAwaited))
  set(UNDER_WAY, true)
  const entry = tryEnter(target, isAwaited)
  change = finishChange(entry)
  return entry
}

/** Pending after a project was entered, until it is clear whether the user stays there. Until then the open pages belong to the earlier project. */
let pendingArrival: Promise<void> | undefined

/** Call this before a change of project. It waits until earlier changes are over, and until the requests of the open pages are answered, unless that takes too long. */
export async function whenSettled(): Promise<void> {
  const last = pendingArrival
  await change
  await last
  await waitForRequests()
  if (change || pendingArrival !== last)
    return whenSettled()
}

/**
 * Enters a tenant and one of its projects. If none lets the user in, the user stays in the earlier project.
 * `canStay` checks a project that was just entered. If it returns false, the user leaves that project again.
 */
export async function enterWorkspace(target: Target, canStay = async (_estateId: string) => true): Entered {
  // A user who is just signing in has no earlier project to return to, so the back key changes nothing.
  const isAwaited = getEstateInfoSync().id ? trackTopPage() : () => true
  const earlier = takeSnapshot()
  const entered = await enterInTurn(target, isAwaited)
  if (!entered)
    return entered
  let arrive = () => {}
  pendingArrival = new Promise(resolve => arrive = resolve)
  const stop = beforeJump(() => {
    if (isAwaited())
      return
    stop()
    returnToProject(earlier)
    arrive()
  })
  let isStaying = false
  try {
    await readRoleAndRights()
    isStaying = await canStay(entered)
  }
  finally {
    stop()
    if (!isStaying && isAwaited())
      returnToProject(earlier)
    arrive()
  }
  if (!isAwaited())
    return null
  if (isStaying)
    return entered
  const estateIds = target.estateIds.slice(target.estateIds.indexOf(entered) + 1)
  return estateIds.length ? enterWorkspace({ ...target, estateIds }, canStay) : undefined
}

type SwitchResult = Envelope<{ estateInfo?: Estate, estateRole?: RoleInfo }>

/** Enters another project of the same tenant. The open pages stay open, and then belong to the new project. */
export async function combineSwitchEstate({ projectId, appId }: { projectId: string, appId?: string }): Promise<SwitchResult> {
  const { id } = getEstateInfoSync()
  const isOpen = trackTopPage()
  const isAwaited = () => isOpen() && id === getEstateInfoSync().id
  let refusal: Partial<Envelope> = {}
  await whenSettled()
  const entered = isAwaited() && await enterInTurn({ estateIds: [projectId], appId, refused: reply => refusal = reply }, isAwaited)
  if (!entered)
    return { code: refusal.code ?? NO_ANSWER, msg: refusal.msg, data: {} }
  const estateRole = await readRoleAndRights()
  return { code: '0', data: { estateInfo: getEstateInfoSync() as Estate, estateRole } }
}

/** Reads the user's data in the app's current tenant. If the server is still in another tenant, it must follow first. */
export async function fetchLoginHere(): Promise<Envelope<LoginInfo>> {
  await whenInSync()
  const reply = await fetchLoginInfo()
  const localTenant = getEstateInfoSync().tenantId
  const serverTenant = succeeded(reply) && reply.data.tenant?.id
  if (!localTenant || !serverTenant || String(localTenant) === String(serverTenant))
    return reply
  markOutOfSync()
  await whenInSync()
  return isOutOfSync() ? { ...reply, code: NO_ANSWER } : fetchLoginInfo()
}
