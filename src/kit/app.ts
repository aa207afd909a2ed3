import { createEventHook, reportError } from './events'
import { isNative, platform } from './native'

const shown = createEventHook()
const hidden = createEventHook()
const pushOpened = createEventHook<[data: unknown, id?: string]>()

export const onAppShow = shown.on
export const onAppHide = hidden.on
export const onPushOpened = pushOpened.on

let pendingLaunchText = ''

/** The text with which a link or another app opened this app. Each text is returned only once. Tapped notices arrive through `onPushOpened`. */
export function takeLaunchText(): string {
  const taken = pendingLaunchText
  pendingLaunchText = ''
  return taken
}

let isInBackground = false
export const isAppHidden = () => isInBackground

/** Resolves at once, or when the user is back. A phone that is locked or shows another app lets this one open nothing. */
export function waitForUser(): Promise<void> {
  return new Promise((resolve) => {
    if (!isInBackground)
      return resolve()
    const stop = onAppShow(() => {
      stop()
      resolve()
    })
  })
}

let picking = false

/** While the phone's own camera or photo picker covers the app, the user has not left the app. So the listeners of `onAppHide` and `onAppShow` are not called. */
export async function whilePicking<T>(pick: () => Promise<T>): Promise<T> {
  picking = true
  return pick().finally(() => picking = false)
}

function setInBackground(now: boolean): void {
  if (now === isInBackground || (now && picking))
    return
  isInBackground = now
  ;(isInBackground ? hidden : shown).run()
}

/** Begins to listen to the phone or the browser, then calls the listeners of `onAppShow` for the first time. */
export async function startApp(): Promise<void> {
  window.addEventListener('error', event => reportError(event.error ?? event.message))
  window.addEventListener('unhandledrejection', event => reportError(event.reason))
  if (isNative)
    await watchPhone()
  else
    watchBrowser()
  shown.run()
}

/** In a browser, the launch text is in the address, as "?launch=…". */
function watchBrowser(): void {
  const address = new URL(location.href)
  pendingLaunchText = address.searchParams.get('launch') ?? ''
  if (pendingLaunchText) {
    address.searchParams.delete('launch')
    history.replaceState(history.state, '', address)
  }
  document.addEventListener('visibilitychange', () => setInBackground(document.hidden))
}

async function watchPhone(): Promise<void> {
  const [{ App }, { PushNotifications }] = await Promise.all([import('@capacitor/app'), import('@capacitor/push-notifications')])
  const link = (await App.getLaunchUrl())?.url ?? ''
  // When an iPhone is short of memory, it reloads the page and returns the last link again.
  pendingLaunchText = link === sessionStorage.link ? '' : link
  sessionStorage.link = link
  let startLink = isIos() ? pendingLaunchText : ''
  App.addListener('appUrlOpen', ({ url }) => {
    // On an iPhone, this event also reports the link that has started the app.
    const isRepeated = url === startLink
    startLink = ''
    if (isRepeated)
      return
    pendingLaunchText = sessionStorage.link = url
    if (!isInBackground)
      shown.run()
  })
  // A system dialog fires `appStateChange` on an iPhone and `pause` on Android, though the user has not left the app. So only `pause` on an iPhone and `appStateChange` on Android mean that the user has left.
  App.addListener('appStateChange', ({ isActive }) => {
    if (isActive || !isIos())
      setInBackground(!isActive)
  })
  App.addListener('pause', () => isIos() && setInBackground(true))
  PushNotifications.addListener('pushNotificationActionPerformed', ({ notification: { data, id } }) => pushOpened.run(data, isIos() ? undefined : id))
}

const isIos = () => platform === 'ios'

/** Sends the app to the background without ending it, because a recording may be running. In a browser, nothing happens. */
export async function minimize(): Promise<void> {
  if (isNative)
    await (await import('@capacitor/app')).App.minimizeApp()
}

export async function onBackButton(pressed: () => void): Promise<void> {
  if (isNative)
    (await import('@capacitor/app')).App.addListener('backButton', pressed)
}
