import { BleClient } from '@capacitor-community/bluetooth-le'
import { onAppShow } from '@/kit/app'
import { system } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { platform } from '@/kit/native'
import { checkPermission } from '@/kit/permissions'
import { getLocation } from '../utils/tools'
import { BLUETOOTH_REFUSED } from './radio'

/** Up to Android 11, an app finds Bluetooth devices only if the user lets it read the phone's location. */
const needsLocation = () => platform === 'android' && Number.parseInt(system.romName) < 12
const locationTexts = { '0': '请打开定位权限', '-1': '定位权限被永久拒绝' }

/** Android treats a second refusal as final. So after a refusal, the app does not ask again until the user has left the app and returned, perhaps from the settings. */
let isRefused = false
onAppShow(() => isRefused = false)
let hasAsked = false
/** The plugin must be prepared only once. After a second time an iPhone loses the connected badge, and an Android phone sends the badge nothing while its screen is off. */
let isPrepared = false

async function ensureLocationPermission(): Promise<boolean> {
  if (!needsLocation() || await checkPermission('location') === 'granted')
    return true
  if (hasAsked)
    return false
  hasAsked = true
  const answer = await getLocation()
  if (answer !== 1)
    toast(locationTexts[answer])
  return answer === 1
}

/** Asks the user for the permissions that this phone needs for Bluetooth. Must be called before any other use of Bluetooth. If the user refuses, it rejects with `BLUETOOTH_REFUSED`. */
export async function prepareBluetooth(): Promise<void> {
  if (isRefused || !await ensureLocationPermission())
    throw new Error(BLUETOOTH_REFUSED)
  if (isPrepared)
    return
  try {
    // The app does not use Bluetooth to find out where the phone is, so newer phones need not ask for the location.
    await BleClient.initialize({ androidNeverForLocation: true })
    isPrepared = true
  }
  catch (error) {
    isRefused = /permission denied/i.test((error as Error).message)
    throw isRefused ? new Error(BLUETOOTH_REFUSED) : error
  }
}
