import type { Radio } from './radio'
import { BleClient } from '@capacitor-community/bluetooth-le'
import { platform } from '@/kit/native'
import { sleep } from '@/utils/pace'
import { mlConfig } from './commands'
import { prepareBluetooth } from './phoneAccess'

const { SERVICE, RXCharacteristic, TXCharacteristic } = mlConfig

/** The bytes of each Bluetooth packet that Bluetooth itself needs. */
const OVERHEAD = 3
/** The packet size that every link can carry. Android reports no size if the badge refuses to agree on one. */
const MIN_MTU = 23

/** The start times of the last five searches, by a clock that the user cannot change. */
const begins = Array.from({ length: 5 }, () => -Infinity)

/** In a sixth search within half a minute, Android finds nothing and reports no error. */
async function waitForSearchSlot(): Promise<void> {
  const begin = Math.max(performance.now(), begins.shift()! + 31000)
  begins.push(begin)
  await sleep(begin - performance.now())
}

export const phoneRadio: Radio = {
  async isOn() {
    await prepareBluetooth()
    return BleClient.isEnabled()
  },
  async search(found) {
    await prepareBluetooth()
    if (platform === 'android')
      await waitForSearchSlot()
    // A phone refuses a search while another one is running.
    await BleClient.stopLEScan()
    const reportedNames = new Set([''])
    // An iPhone may find a badge before it knows the name. It reports the name afterwards only if duplicates are allowed.
    await BleClient.requestLEScan({ services: [SERVICE], allowDuplicates: true }, ({ localName, device }) => {
      const name = localName ?? device.name ?? ''
      if (reportedNames.has(name))
        return
      reportedNames.add(name)
      found({ name, deviceId: device.deviceId })
    })
  },
  stopSearch: () => BleClient.stopLEScan(),
  async connect(deviceId, onPacket, onLost) {
    const close = () => BleClient.disconnect(deviceId)
    let isOpen = false
    const end = () => {
      if (isOpen)
        onLost()
      isOpen = false
    }
    const tryConnect = () => BleClient.connect(deviceId, end)
    // Many Android phones connect only at the second try, and report the first one as a lost connection.
    await tryConnect().catch(tryConnect)
    isOpen = true
    try {
      // When the user switches Bluetooth off, not every phone reports that the badge is lost. If the app does not disconnect it now, it cannot connect to it again until the app is restarted.
      await BleClient.startEnabledNotifications((isOn) => {
        if (isOn || !isOpen)
          return
        end()
        close().catch(() => {})
      })
      await BleClient.startNotifications(deviceId, SERVICE, TXCharacteristic, ({ buffer, byteOffset, byteLength }) =>
        onPacket(new Uint8Array(buffer, byteOffset, byteLength)))
      return {
        packetSize: Math.max(await BleClient.getMtu(deviceId), MIN_MTU) - OVERHEAD,
        write: ({ buffer, byteOffset, byteLength }) =>
          BleClient.write(deviceId, SERVICE, RXCharacteristic, new DataView(buffer, byteOffset, byteLength)),
        close,
      }
    }
    catch (error) {
      await close()
      throw error
    }
  },
}
