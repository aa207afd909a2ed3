import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { openStorage } from '@/kit/storage'
import * as badge from '.'

const numbers = { ftr: 'F1260300082', minglue: 'M2260300117' }
const network = { ssid: 'Showroom-2F', key: 'showroom88' }
const logged: unknown[] = []

beforeAll(async () => {
  vi.useFakeTimers()
  vi.stubGlobal('localStorage', Object.create({ setItem() {} }))
  await openStorage({ secret: [], survivesClear: () => true })
  for (const level of ['debug', 'warn'] as const)
    vi.spyOn(console, level).mockImplementation((...entry) => void logged.push(entry))
  await import('./simulated/radio')
})

afterEach(async () => {
  globalThis.badgeFault = undefined
  await badge.closeBLE()
})

/** Lets time pass until the operation has answered. */
async function answered<T>(operation: Promise<T>, limit = 40000): Promise<T> {
  const settled = vi.fn()
  operation.finally(settled)
  for (let passed = 0; !settled.mock.calls.length; passed += 100) {
    expect(passed, 'ms without an answer').toBeLessThanOrEqual(limit)
    await vi.advanceTimersByTimeAsync(100)
  }
  return operation
}

async function connect(kind: keyof typeof numbers) {
  await badge.setBleEntity(kind)
  expect(await answered(badge.deviceInit(numbers[kind]))).toMatchObject({ code: 200, data: 3 })
}

const recording = ['startRecord', 'stopRecord'] as const
const reading = ['getRecordStatus', 'getDevicePower'] as const
const onlyFor = {
  ftr: ['reFactory'],
  minglue: ['getWifiStatus', 'getWifiList', 'getConfigInfo', 'getConfigWifi', 'getDeviceName', 'getAutoRecordStatus', 'getUploadStatus', 'getRecordList', 'getDeviceVersion', 'restartCard'],
} as const

const situations = [
  { situation: 'connected', records: 200, answers: 200 },
  { situation: 'refused', records: -1, answers: 2 },
  { situation: 'brokenFrame', records: '-1', answers: '-1' },
  { situation: 'offline', records: 'DEVICE_OFFLINE', answers: '-1' },
] as const

it.each((['ftr', 'minglue'] as const).flatMap(kind => situations.map(row => ({ kind, ...row }))))('$kind badge, $situation: every operation answers', async ({ kind, situation, records, answers }) => {
  await badge.setBleEntity(kind)
  if (situation !== 'offline')
    await connect(kind)
  if (situation === 'refused' || situation === 'brokenFrame')
    globalThis.badgeFault = situation
  const other = kind === 'ftr' ? 'minglue' : 'ftr'
  const expected = [
    ...recording.map(name => [name, records]),
    ...reading.map(name => [name, answers]),
    ...onlyFor[other].map(name => [name, '-1']),
    ...onlyFor[kind].map(name => [name, answers]),
  ] as [typeof recording[number], string | number][]
  const codes = []
  for (const [name] of expected)
    codes.push([name, (await answered(badge[name]())).code])
  expect(codes).toEqual(expected)
})

it('gives each command its own answer, even if an earlier answer is late', async () => {
  await connect('minglue')
  for (const name of recording)
    await answered(badge[name]())
  globalThis.badgeFault = 'slow'
  const late = badge.getDeviceName()
  await vi.advanceTimersByTimeAsync(100)
  globalThis.badgeFault = undefined
  const [list, power, networks] = await answered(Promise.all([badge.getRecordList(), badge.getDevicePower(), badge.getWifiList()]))
  expect(list.data[0]!.nm).toMatch(/^M2260300117_\d{14}_/)
  expect(power.data).toBe(64)
  expect(networks.data).toContainEqual({ ssid: network.ssid, rssi: -67 })
  expect(await answered(late, 5000)).toEqual({ code: '-1', data: '0', msg: '获取设备名称失败' })
})

it('fails a command when the badge disconnects, and can connect again', async () => {
  await connect('minglue')
  globalThis.badgeFault = 'restart'
  expect(await answered(badge.getRecordList(), 30000)).toMatchObject({ code: '-1', msg: '获取录音文件列表失败' })
  globalThis.badgeFault = undefined
  expect(await badge.connectStatus()).toMatchObject({ code: '-1', msg: '工牌未连接' })
  await connect('minglue')
})

it('cancels the search for a badge without disturbing the next connection', async () => {
  await badge.setBleEntity('ftr')
  const first = badge.deviceInit(numbers.minglue)
  await vi.advanceTimersByTimeAsync(100)
  badge.closeBLE()
  const second = badge.deviceInit(numbers.ftr)
  expect(await answered(first)).toMatchObject({ code: '-1', msg: '连接失败' })
  expect(await answered(second)).toMatchObject({ code: 200 })
  expect(await badge.connectStatus(numbers.ftr)).toMatchObject({ code: 200 })
})

it.each([
  [[], 'Wi-Fi列表不能为空'],
  [[{ ssid: '', key: '' }], '设置Wi-Fi列表失败'],
  [[{ ssid: '', key: '' }, network], '设置Wi-Fi列表部分成功'],
  [[{ ssid: 'Sales-Hall', key: 'welcome2026' }, network], '设置Wi-Fi列表成功'],
])('writes networks one after the other: %j', async (list, msg) => {
  await connect('minglue')
  expect(await answered(badge.setWifiList(list))).toMatchObject({ msg })
  if (msg.endsWith('成功')) {
    expect((await answered(badge.getConfigWifi())).data).toEqual({ wifi: network })
    expect(JSON.stringify(logged)).toContain(network.ssid)
  }
  expect(JSON.stringify(logged)).not.toContain(network.key)
})

it('stops writing networks after a disconnect, and writes none to the next badge', async () => {
  await connect('minglue')
  const left = badge.setWifiList([network, network, network])
  await vi.advanceTimersByTimeAsync(100)
  badge.closeBLE()
  expect(await answered(badge.deviceInit('M2260300121'))).toMatchObject({ code: 200 })
  expect(await answered(left)).toMatchObject({ msg: '设置Wi-Fi列表失败' })
  expect((await answered(badge.getConfigWifi())).data).toEqual({})
})

it('does not change a configuration that it could not read', async () => {
  await connect('minglue')
  globalThis.badgeFault = 'refused'
  const change = vi.fn()
  expect(await answered(badge.patchBadgeConfig(change))).toMatchObject({ code: 2 })
  expect(change).not.toHaveBeenCalled()
})

it('searches until the time is up', async () => {
  await badge.setBleEntity('minglue')
  const found = vi.fn()
  await badge.getBleCardList({}, found)
  await vi.advanceTimersByTimeAsync(10000)
  expect(found.mock.calls.flatMap(([{ data }]) => data)).toContainEqual({ name: numbers.minglue, deviceId: expect.any(String) })
  expect(found.mock.lastCall![0].code).toBe('SEARCH_DEVICE_TIMEOUT')
})

it('passes on status messages from the badge, and reports its disconnect', async () => {
  const [reported, gone] = [vi.fn(), vi.fn()]
  badge.listening(reported)
  badge.listeningDis(gone)
  await connect('minglue')
  await answered(badge.startRecord())
  expect(reported).toHaveBeenCalledWith(expect.objectContaining({ recording: 1 }))
  await answered(badge.restartCard())
  expect(gone).toHaveBeenCalledWith(numbers.minglue)
})
