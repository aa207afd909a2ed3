import { openSettings, openUrl, system, vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { askPermission } from '@/kit/permissions'
import { getDataType } from '@/utils/types'
import { getMacId, setMacId } from './storage'

export { getDataType }
export * from './homePages'
export { sleep as seep } from '@/utils/pace'

/** "rpx" are design units: the window is always 750 rpx wide. */
export const pxToRpx = (px = 0) => px * 750 / system.width
export const rpxToPx = (rpx = 0) => rpx * system.width / 750
export const getStatusBarHeight = () => pxToRpx(system.top)
export const getStatusH = getStatusBarHeight
export const getSafeHeight = () => pxToRpx(system.bottom)
export const getCurrentPlatform = () => system.platform as string

// ── The phone ───────────────────────────────────────────────────────────────

/** Asks for the permission to read the location, but does not return the location. 1: granted, 0: refused this time, -1: refused for good. */
export async function getLocation(): Promise<1 | 0 | -1> {
  const answer = await askPermission('location')
  return answer === 'granted' ? 1 : answer === 'forever' ? -1 : 0
}

export const openSetBlue = () => openSettings('bluetooth')
export const openSystemSetting = () => openSettings('app')
export const vibrateShort = () => vibrate('short')

export async function openSystemBrowser(url = ''): Promise<void> {
  if (url && !await openUrl(url))
    toast({ title: `打开浏览器失败：${JSON.stringify(url)}`, duration: 3000 })
}

// ── Small helpers ───────────────────────────────────────────────────────────

/** 1: `a` is newer, -1: `b` is newer, 0: the same. */
export function checkVersion(a: string, b: string): number {
  const [left, right] = [a, b].map(version => String(version).split('.').map(part => Number(part) || 0))
  for (let at = 0; at < Math.max(left!.length, right!.length); at++) {
    const difference = (left![at] ?? 0) - (right![at] ?? 0)
    if (difference)
      return Math.sign(difference)
  }
  return 0
}

/** Groups a phone number 3-4-4 while it is typed. */
export const formatPhone = (text: string) => text.replace(/\s/g, '').replace(/(\d{3})(\d{0,4})(\d{0,4})/, '$1 $2 $3')

export const createMacId = (prefix = '') => prefix + Math.random().toString(36).slice(2, 9)

/** This installation's id, made on first use. */
export function compoundMacId(): string {
  if (!getMacId())
    setMacId(createMacId())
  return getMacId()
}
