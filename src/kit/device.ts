import type { Stop } from './events'
import type { SettingsPage } from './phoneDevice'
import { toast } from './feedback'
import { isNative, platform } from './native'
import { ignoreSecondTap } from './taps'

/** Facts about this phone or browser. `readSystem` fills them in before the first page opens. */
export const system = {
  platform,
  osName: '',
  romName: '',
  brand: '',
  model: '',
  width: 0,
  height: 0,
  /** Heights of the status bar and of the system's own area at the bottom of the screen. */
  top: 0,
  bottom: 0,
}

export async function readSystem(): Promise<void> {
  const style = getComputedStyle(document.documentElement)
  const inset = (side: string) => Number.parseFloat(style.getPropertyValue(`--safe-area-inset-${side}`)) || 0
  Object.assign(system, { width: window.innerWidth, height: window.innerHeight, top: inset('top'), bottom: inset('bottom') })
  if (isNative)
    Object.assign(system, await (await import('./phoneDevice')).readModel())
}

/** If the phone lacks a function or refuses it, the failure is only logged. */
async function quietly(work: () => Promise<unknown>): Promise<boolean> {
  try {
    await work()
    return true
  }
  catch (error) {
    console.warn('device', error)
    return false
  }
}

type Phone = typeof import('./phoneDevice')
async function onPhone(work: (phone: Phone) => Promise<unknown>): Promise<boolean> {
  return isNative && quietly(async () => work(await import('./phoneDevice')))
}

export const vibrate = (kind: 'short' | 'long') => onPhone(phone => phone.vibrate(kind))

/** Opens the phone's dialler; the user places the call. */
export async function dial(phone: string): Promise<boolean> {
  location.href = `tel:${phone}`
  return true
}

/** Also works on a page loaded over plain http, where browsers offer no clipboard. */
function copySelected(text: string): boolean {
  const field = document.createElement('textarea')
  const former = document.activeElement
  field.value = text
  field.readOnly = true
  field.className = 'fixed top-0 opacity-0'
  document.body.append(field)
  field.select()
  const isCopied = document.execCommand('copy')
  field.remove()
  if (former instanceof HTMLElement)
    former.focus({ preventScroll: true })
  return isCopied
}

/** Some browsers refuse to copy if the app has waited for an answer between the tap and this call. */
export async function copy(text: string): Promise<boolean> {
  if (isNative)
    return onPhone(phone => phone.copy(text))
  return await quietly(() => navigator.clipboard.writeText(text)) || copySelected(text)
}

export const isWebAddress = (url: string) => /^https?:\/\//i.test(url)

/** Reads an address that may be relative to `from`; undefined when it is not valid. Many phones do not know `URL.canParse` yet. */
export function parseUrl(url: string, from: string): URL | undefined {
  try {
    return new URL(url, from)
  }
  catch {
    return undefined
  }
}

/** Opens the phone's browser, or a new browser tab. False if `url` is not a web address or the phone refuses. */
export async function openUrl(url: string): Promise<boolean> {
  if (!isWebAddress(url))
    return false
  ignoreSecondTap()
  if (isNative)
    return onPhone(phone => phone.openUrl(url))
  return window.open(url, '_blank', 'noopener') !== undefined
}

/** Whether the phone has another app, by its package name. False on all systems but Android. */
export const hasApp = async (name: string) => isNative && (await import('./phoneDevice')).hasApp(name)
/** Opens another app by a link that belongs to it; false when the app is missing or refuses. */
export const launchApp = (url: string) => onPhone(phone => phone.launchApp(url))

/** The app can open the settings of a phone, but not those of a browser: there a message tells the user where to look. */
export async function openSettings(page: SettingsPage): Promise<void> {
  ignoreSecondTap()
  if (!await onPhone(phone => phone.openSettings(page)))
    toast('请到系统或浏览器的设置中更改')
}

export const setIconBadge = (count: number) => onPhone(phone => phone.setIconBadge(count))
export const lockPortrait = () => onPhone(phone => phone.lockPortrait())
export const hideSplash = () => onPhone(phone => phone.hideSplash())

const MAX_SCREEN_ON_MS = 10 * 60000

/** Until the returned function is called, but at most for ten minutes, the phone does not lock itself when nobody touches it. */
export function keepScreenOn(): Stop {
  const lock = navigator.wakeLock?.request('screen').catch(() => undefined)
  const release = async () => (await lock)?.release()
  // The user may have put the phone down and gone away.
  setTimeout(release, MAX_SCREEN_ON_MS)
  return release
}

/** Scans a QR code and gives its text. Rejects when the user closes the scanner; when a phone refuses the camera, the error's message is the answer of `askPermission`. */
export async function scanQr(): Promise<string> {
  ignoreSecondTap()
  return isNative ? (await import('./phoneDevice')).scanQr() : (await import('./media/scan')).scanInBrowser()
}
