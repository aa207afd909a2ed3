import type { Result } from './defineOperation'
import type { FoundBadge } from './radio'
import { platform } from '@/kit/native'
import { logFailure, masked } from '../utils/log'
import * as connection from './connection'
import { defineOperation, done } from './defineOperation'
import { BLUETOOTH_REFUSED, openRadio } from './radio'

/** Whether the app can use the phone's Bluetooth; `code` is 200 either way. `refused`: the user does not allow it, so switching Bluetooth on does not help. */
export async function getBluetoothAdapterState(): Promise<{ code: number, available: boolean, refused: boolean, msg: string }> {
  let refused = false
  const available = await openRadio().then(radio => radio.isOn()).catch((error: Error) => {
    refused = error.message === BLUETOOTH_REFUSED
    return false
  })
  return { code: 200, available, refused, msg: 'success' }
}

/** Asks the user for the permissions beforehand, but only on Android. */
export async function bleSystemAuth(): Promise<Result> {
  if (platform !== 'android')
    return done({}, 'ok')
  try {
    return done(await (await openRadio()).isOn(), 'ok')
  }
  catch (error) {
    logFailure('bleSystemAuth', error)
    return { code: -1, data: {}, msg: '获取权限失败' }
  }
}

const CONNECTED = 3
const notConnected: Result<number | string> = { code: '-1', data: '0', msg: '工牌未连接' }

/** `name` is the badge's number. Without it, any badge counts. */
export async function connectStatus(name = ''): Promise<Result<number | string>> {
  return connection.isConnected(name) ? done(CONNECTED) : notConnected
}

/** Finds the badge and connects to it, unless that is done already. */
export const deviceInit = defineOperation({ data: notConnected.data, failed: notConnected.msg }, async (name: string = '') => {
  const ready = connection.isConnected(name) || (name !== '' && await connection.connect(name))
  return ready ? done<number | string>(CONNECTED) : { ...notConnected, msg: '连接失败' }
})

/** Disconnects the badge, or ends an attempt to connect. The result is always a success. */
export async function closeBLE(): Promise<Result> {
  await connection.disconnect()
  return { code: '200', data: '0', msg: '断开连接失败' }
}

/** Calls `found` for each badge in reach, and once more at the end of the search. */
export const getBleCardList = defineOperation(
  { only: 'minglue', data: '0', failed: '获取设备名称失败', unsupported: '暂不支持此设备获取设备名称' },
  async ({ searchTimeout }: { searchTimeout?: number } = {}, found: (result: Result<FoundBadge[]>) => void = () => {}) => {
    connection.search(badge => found(done([badge])), searchTimeout)
      .catch(error => logFailure('getBleCardList', error))
      .then(() => found({ code: 'SEARCH_DEVICE_TIMEOUT', data: [], msg: '' }))
    return done('0')
  },
)

/** Calls `callback` with everything that the badge reports by itself. */
export async function listening(callback: (event: unknown) => void = () => {}): Promise<void> {
  connection.reported.on((event) => {
    console.debug('badge reports', masked(event, ['key']))
    callback(event)
  })
}

/** Calls `callback` with the badge's number when the badge was disconnected. */
export async function listeningDis(callback: (name: string) => void = () => {}): Promise<void> {
  connection.lost.on((name) => {
    console.debug('badge has gone', name)
    callback(name)
  })
}
