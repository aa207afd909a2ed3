import type { NoticeTarget } from './noticeTarget'
import type { Envelope } from '@/api/endpoint'
import { succeeded } from '@/api/endpoint'
import { parseUrl } from '@/kit/device'
import { toast, withLoading } from '@/kit/feedback'
import { afterJump, navigate, relaunch, trackTopPage, whileHere } from '@/kit/pages'
import { get, set } from '@/kit/storage'
import { isRecord } from '@/utils/types'
import { POST } from '../http/core'
import { resolveHomePath } from '../menus'
import { openInOtherProject } from '../session/otherProject'
import { state } from '../state'
import { redirectTab } from '../utils/homePages'
import { logFailure } from '../utils/log'
import { getAccountSync, getAllMenu, getEstateInfoSync, getToken, getUserInfoSync, persistPrefix } from '../utils/storage'
import { hasEnteredApp, setPendingNotice } from './noticeTarget'

/** Opens the target at once if the user is signed in, else after the login. */
export async function openWhenSignedIn(target: NoticeTarget, checksAccess = true): Promise<void> {
  if (hasEnteredApp())
    await actionImButton(target, checksAccess)
  else
    setPendingNotice(target)
}

/** Android passes objects as JSON texts. */
function asRecord(value: unknown): Record<string, unknown> {
  const read = typeof value === 'string' ? JSON.parse(value) : value
  return isRecord(read) ? read : {}
}

/** Reads the target that a push or another app has passed. The page is called `path` there, and such a target can only open a page. */
export function readTarget(handed: unknown): NoticeTarget {
  const { path, ...target } = asRecord(handed)
  return { ...target, url: String(path ?? ''), action: 'open' }
}

/** Reads the target from the payload of a push. Null if there is none. */
export function readNotice(payload: unknown): NoticeTarget | null {
  try {
    const envelope = asRecord(payload)
    const { notification } = asRecord(envelope.data)
    return succeeded(envelope) && notification ? readTarget(notification) : null
  }
  catch {
    return null
  }
}

const FOLLOWED = `${persistPrefix}FOLLOWED_NOTICES`
const followed = () => get<string[]>(FOLLOWED) ?? []
const markFollowed = (pushId: string) => set(FOLLOWED, [pushId, ...followed().filter(id => id !== pushId)].slice(0, 100))

/** Opens the page of a push that the user has tapped. If the login has ended while the app was in the background, the page opens after the next login of the same user. */
export async function followPush(payload: unknown, pushId?: string): Promise<void> {
  const notice = readNotice(payload)
  if (!notice)
    return
  // Android ends apps in the background, and starts them again with the notice that had started them before. It may do so for weeks, so this notice must not drop out of the list.
  if (pushId && followed().includes(pushId))
    return markFollowed(pushId)
  const target = { checkLocalPhone: getAccountSync(), ...notice, pushId }
  await openWhenSignedIn(target)
  const stop = afterJump(() => {
    stop()
    if (!getToken())
      setPendingNotice(target)
  })
}

/** Whether a browser reads this as a path on our own server. "//other.example" is not one, though it begins with "/". */
export function isSameOriginPath(url: string): boolean {
  const base = 'http://own.invalid'
  return url.startsWith('/') && parseUrl(url, base)?.origin === base
}

interface Next { target?: Partial<NoticeTarget>, action?: 'open' }

/** Sends the request that a notice or a card asks for. The user sees the server's message even after leaving the page. */
async function sendNoticeRequest({ url, p }: NoticeTarget): Promise<Next | null> {
  const { msg, data } = await POST({ url, params: p }) as Envelope<Next | null>
  if (msg)
    toast(msg)
  return data
}

/** Opens the page or sends the request that a notice, a chat card, a link or a QR code asks for. `checksAccess`: the page of a visit first checks whether the user may see it. */
export async function actionImButton({ pushId, ...target }: NoticeTarget, checksAccess = true): Promise<void> {
  const { action = 'open' } = target
  if (pushId)
    markFollowed(pushId)
  if (action === 'open')
    return openNoticeTarget(target, checksAccess)
  if (action !== 'request' || !isSameOriginPath(target.url))
    return
  try {
    const next = await whileHere(withLoading(sendNoticeRequest(target), { mask: true }))
    if (next?.target)
      await actionImButton({ ...target, ...next.target, action: next.action })
  }
  catch (error) {
    logFailure('actionImButton', error)
  }
}

let opening: Promise<void> = Promise.resolve()
let latest: { key: string, isAwaited: () => boolean } | undefined

/**
 * Opens targets one after another, so that the second one opens above the page of the first. The same target, tapped
 * again while the user waits for it, opens once. After the user has gone back, targets that still wait do not open.
 */
function openNoticeTarget(target: NoticeTarget, checksAccess: boolean): Promise<void> {
  const key = JSON.stringify([target, checksAccess])
  if (latest?.key === key && latest.isAwaited())
    return opening
  const request = latest = { key, isAwaited: trackTopPage() }
  return opening = opening
    .then(() => request.isAwaited() ? openTarget(target, checksAccess) : undefined)
    .catch(error => logFailure('消息跳转失败:', error))
    .finally(() => latest = latest === request ? undefined : latest)
}

async function openTarget({ url, tenantId, estateId, p, checkLocalPhone }: NoticeTarget, checksAccess: boolean): Promise<void> {
  const isOtherProject = tenantId && estateId && !isHere(tenantId, estateId)
  // A home page of the present project opens as a tab. A home page of another project opens like any other page.
  if (!isOtherProject && getAllMenu().some(({ pagePath }) => pagePath === url))
    return redirectTab(url)
  // Notices may hold the phone number as a number instead of a text.
  if (!url || (checkLocalPhone && ![getAccountSync(), getUserInfoSync().phone].includes(String(checkLocalPhone))))
    return
  const query = { tenantId: tenantId || undefined, estateId: estateId || undefined, ...p, ...checksAccess && { hasImChat: 'im' } }
  if (!isOtherProject)
    return navigate(url, query)
  await withLoading(openInOtherProject(String(tenantId), String(estateId), url, query), { mask: true })
}

function isHere(tenantId: string, estateId: string): boolean {
  const estate = getEstateInfoSync()
  return String(estate.tenantId) === String(tenantId) && String(estate.id) === String(estateId)
}

export async function replayPendingNotice(): Promise<void> {
  const target = state.pendingNotice
  setPendingNotice(null)
  if (target)
    await actionImButton(target)
}

/** Opens the messages first and the target above them. */
export async function actionToPage(target: NoticeTarget): Promise<void> {
  setPendingNotice(target)
  try {
    await relaunch(resolveHomePath('message'))
    await replayPendingNotice()
  }
  catch (error) {
    logFailure('actionToPage', error)
  }
}
