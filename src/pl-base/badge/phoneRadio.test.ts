import { expect, it, vi } from 'vitest'
import { search } from './connection'
import { phoneRadio } from './phoneRadio'

const BleClient = vi.hoisted(() => ({
  requestLEScan: vi.fn(),
  stopLEScan: vi.fn(),
  connect: vi.fn<(...input: any[]) => Promise<void>>(async () => {}),
  disconnect: vi.fn(async () => {}),
  startEnabledNotifications: vi.fn(),
  startNotifications: vi.fn(),
  getMtu: vi.fn(async () => 185),
  write: vi.fn(),
}))
vi.mock('@capacitor-community/bluetooth-le', () => ({ BleClient }))
vi.mock('./phoneAccess', () => ({ prepareBluetooth: async () => {} }))
vi.mock('@/kit/native', () => ({ platform: 'android' }))

vi.useFakeTimers()

const deviceId = '6B1C'

it('reports a found badge once, even if its name arrives later', async () => {
  BleClient.requestLEScan.mockImplementationOnce(async ({ allowDuplicates }, hear) => {
    const names = [undefined, 'M2260300117', 'M2260300117']
    names.slice(0, allowDuplicates ? 3 : 1).forEach(localName => hear({ localName, device: { deviceId } }))
  })
  const found = vi.fn()
  const searching = phoneRadio.search(found)
  await vi.advanceTimersByTimeAsync(60000)
  await searching
  expect(found.mock.calls).toEqual([[{ name: 'M2260300117', deviceId }]])
})

it('connects at the second try, and reports no disconnect for the first try', async () => {
  BleClient.connect.mockImplementationOnce(async (_, gone) => {
    gone()
    throw new Error('status 133')
  })
  const lost = vi.fn()
  await phoneRadio.connect(deviceId, () => {}, lost)
  expect(lost).not.toHaveBeenCalled()
  BleClient.connect.mock.lastCall![1]()
  expect(lost).toHaveBeenCalledOnce()
})

it.each([[185, 182], [-1, 20]])('chooses a packet size that fits an MTU of %i', async (size, packetSize) => {
  BleClient.getMtu.mockResolvedValueOnce(size)
  expect(await phoneRadio.connect(deviceId, () => {}, () => {})).toMatchObject({ packetSize })
})

it('sends only the packet when it is a part of a larger buffer', async () => {
  const link = await phoneRadio.connect(deviceId, () => {}, () => {})
  await link.write(Uint8Array.of(1, 2, 3, 4).subarray(1, 3))
  expect(BleClient.write.mock.lastCall![3]).toHaveProperty('byteLength', 2)
})

it('disconnects once when the phone\'s Bluetooth is turned off', async () => {
  const lost = vi.fn()
  await phoneRadio.connect(deviceId, () => {}, lost)
  // A phone reports "off" twice: while Bluetooth goes off, and when it is off.
  for (const isOn of [false, false, true])
    BleClient.startEnabledNotifications.mock.lastCall![0](isOn)
  expect(lost).toHaveBeenCalledOnce()
  expect(BleClient.disconnect).toHaveBeenCalledOnce()
})

it('finds a badge six times in 30 seconds, although Android allows only five searches', async () => {
  vi.advanceTimersByTime(60000)
  vi.stubEnv('VITE_SONVERA_ENV', 'prod')
  const begun: number[] = []
  let hearing: ReturnType<typeof setTimeout>
  BleClient.stopLEScan.mockImplementation(() => clearTimeout(hearing))
  BleClient.requestLEScan.mockImplementation(async (_, hear) => {
    const [fifth = -Infinity] = begun.slice(-5, -4)
    begun.push(performance.now())
    if (performance.now() - fifth > 30000)
      hearing = setTimeout(hear, 300, { localName: 'M2260300117', device: { deviceId } })
  })
  const found = vi.fn(() => true)
  for (let times = 1; times <= 6; times++) {
    search(found)
    await vi.advanceTimersByTimeAsync(times < 6 ? 1000 : 30000)
    expect(found).toHaveBeenCalledTimes(times)
  }
})
