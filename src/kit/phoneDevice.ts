import { platform } from './native'
import { askPermission, checkPermission } from './permissions'

// What `device.ts` does on phones. Call these functions through `device.ts`, which loads this file at the first call, and only on phones.

export async function readModel() {
  const { operatingSystem, manufacturer, model, osVersion } = await (await import('@capacitor/device')).Device.getInfo()
  return { osName: operatingSystem, brand: manufacturer, model, romName: osVersion }
}

export async function vibrate(kind: 'short' | 'long'): Promise<void> {
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await (kind === 'short' ? Haptics.impact({ style: ImpactStyle.Medium }) : Haptics.vibrate())
}

export const copy = async (text: string) => (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
export const openUrl = async (url: string) => (await import('@capacitor/browser')).Browser.open({ url })

export async function hasApp(name: string): Promise<boolean> {
  if (platform !== 'android')
    return false
  return (await (await import('@capacitor/app-launcher')).AppLauncher.canOpenUrl({ url: name })).value
}

export async function launchApp(url: string): Promise<void> {
  const { completed } = await (await import('@capacitor/app-launcher')).AppLauncher.openUrl({ url })
  if (!completed)
    throw new Error(`no app opens ${url}`)
}

export type SettingsPage = 'app' | 'notifications' | 'bluetooth'

export async function openSettings(page: SettingsPage): Promise<void> {
  const { NativeSettings, AndroidSettings, IOSSettings } = await import('capacitor-native-settings')
  const [optionAndroid, optionIOS] = {
    app: [AndroidSettings.ApplicationDetails, IOSSettings.App] as const,
    notifications: [AndroidSettings.AppNotification, IOSSettings.AppNotification] as const,
    bluetooth: [AndroidSettings.Bluetooth, IOSSettings.Bluetooth] as const,
  }[page]
  await NativeSettings.open({ optionAndroid, optionIOS })
}

/** Sets the number on the app's icon. An iPhone would first ask the user to allow numbers, and after that never ask for notices. So an iPhone shows the number only if notices are allowed. */
export async function setIconBadge(count: number): Promise<void> {
  if (platform !== 'ios' || await checkPermission('notifications') === 'granted')
    await (await import('@capawesome/capacitor-badge')).Badge.set({ count })
}

export const lockPortrait = async () => (await import('@capacitor/screen-orientation')).ScreenOrientation.lock({ orientation: 'portrait-primary' })
export const hideSplash = async () => (await import('@capacitor/splash-screen')).SplashScreen.hide()

export async function scanQr(): Promise<string> {
  const permission = await askPermission('camera')
  if (permission !== 'granted')
    throw new Error(permission)
  const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } = await import('@capacitor/barcode-scanner')
  return (await CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.QR_CODE as 0 })).ScanResult
}
