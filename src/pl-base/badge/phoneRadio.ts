import type { Radio } from './radio'
import { BleClient } from '@capacitor-community/bluetooth-le'
import { mlConfig } from './commands'
import { prepare } from './phoneAccess'

const { SERVICE, RXCharacteristic, TXCharacteristic } = mlConfig

/** What surrounds the bytes of a packet in the link's unit. */
const OVERHEAD = 3

export const phoneRadio: Radio = {
  async isOn() {
    await prepare()
    return BleClient.isEnabled()
  },
  async search(found) {
    await prepare()
    // A phone refuses a second search.
    await BleClient.stopLEScan()
    await BleClient.requestLEScan({ services: [SERVICE] }, ({ localName, device }) => found({ name: localName ?? device.name ?? '', deviceId: device.deviceId }))
  },
  stopSearch: () => BleClient.stopLEScan(),
  async connect(deviceId, heard, lost) {
    const close = () => BleClient.disconnect(deviceId)
    await BleClient.connect(deviceId, lost)
    try {
      await BleClient.startNotifications(deviceId, SERVICE, TXCharacteristic, ({ buffer, byteOffset, byteLength }) =>
        heard(new Uint8Array(buffer, byteOffset, byteLength)))
      return {
        packetSize: await BleClient.getMtu(deviceId) - OVERHEAD,
        write: ({ buffer }) => BleClient.write(deviceId, SERVICE, RXCharacteristic, new DataView(buffer)),
        close,
      }
    }
    catch (error) {
      await close()
      throw error
    }
  },
}
