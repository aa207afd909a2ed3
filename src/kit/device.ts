import { isNative, platform } from './native'

/** Known before the first page. */
export const system = {
  platform,
  osName: '',
  romName: '',
  brand: '',
  model: '',
  width: 0,
  height: 0,
  /** Heights of the status bar and of the area that the system keeps at the foot. */
  top: 0,
  bottom: 0,
}

export async function readSystem(): Promise<void> {
  const style = getComputedStyle(document.documentElement)
  const inset = (side: string) => Number.parseFloat(style.getPropertyValue(`--safe-area-inset-${side}`)) || 0
  Object.assign(system, { width: window.innerWidth, height: window.innerHeight, top: inset('top'), bottom: inset('bottom') })
  if (!isNative)
    return
  const { operatingSystem, manufacturer, model, osVersion } = await (await import('@capacitor/device')).Device.getInfo()
  Object.assign(system, { osName: operatingSystem, brand: manufacturer, model, romName: osVersion })
}

/** What a phone lacks, or refuses, is no reason to stop: the failure is only logged. */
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

const onPhone = (work: () => Promise<unknown>) => isNative ? quietly(work) : Promise.resolve(false)

export function vibrate(kind: 'short' | 'long') {
  return onPhone(async () => {
    const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
    await (kind === 'short' ? Haptics.impact({ style: ImpactStyle.Medium }) : Haptics.vibrate())
  })
}

/** Opens the phone's dialler; the user places the call. */
export async function dial(phone: string): Promise<boolean> {
  location.href = `tel:${phone}`
  return true
}

/** Browsers refuse when a request lies between the tap and the copy. */
export function copy(text: string): Promise<boolean> {
  return quietly(async () => isNative
    ? (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
    : navigator.clipboard.writeText(text))
}

export const isWebAddress = (url: string) => /^https?:\/\//i.test(url)

/** In the phone's browser; true when done. */
export async function openUrl(url: string): Promise<boolean> {
  if (!isWebAddress(url))
    return false
  if (isNative)
    return quietly(async () => (await import('@capacitor/browser')).Browser.open({ url }))
  return window.open(url, '_blank', 'noopener') !== undefined
}

/** Whether the phone has another app, by its package name; only Android tells. */
export async function hasApp(name: string): Promise<boolean> {
  if (platform !== 'android')
    return false
  return (await (await import('@capacitor/app-launcher')).AppLauncher.canOpenUrl({ url: name })).value
}

/** Opens another app by an address of its own; false when it is missing or refuses. */
export function launchApp(url: string) {
  return onPhone(async () => {
    const { completed } = await (await import('@capacitor/app-launcher')).AppLauncher.openUrl({ url })
    if (!completed)
      throw new Error(`no app opens ${url}`)
  })
}

export function openSettings(page: 'app' | 'notifications' | 'bluetooth') {
  return onPhone(async () => {
    const { NativeSettings, AndroidSettings, IOSSettings } = await import('capacitor-native-settings')
    const [optionAndroid, optionIOS] = {
      app: [AndroidSettings.ApplicationDetails, IOSSettings.App] as const,
      notifications: [AndroidSettings.AppNotification, IOSSettings.AppNotification] as const,
      bluetooth: [AndroidSettings.Bluetooth, IOSSettings.Bluetooth] as const,
    }[page]
    await NativeSettings.open({ optionAndroid, optionIOS })
  })
}

export const setBadge = (count: number) => onPhone(async () => (await import('@capawesome/capacitor-badge')).Badge.set({ count }))
export const lockPortrait = () => onPhone(async () => (await import('@capacitor/screen-orientation')).ScreenOrientation.lock({ orientation: 'portrait-primary' }))
export const hideSplash = () => onPhone(async () => (await import('@capacitor/splash-screen')).SplashScreen.hide())

/** The text of a QR code; rejects when the scan is given up, or with what `askPermission` says. */
export async function scanQr(): Promise<string> {
  // Loaded here: the first page needs no permission.
  const { askPermission } = await import('./permissions')
  const permission = isNative ? await askPermission('camera') : 'granted'
  if (permission !== 'granted')
    throw new Error(permission)
  const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } = await import('@capacitor/barcode-scanner')
  return (await CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.QR_CODE as 0 })).ScanResult
}
