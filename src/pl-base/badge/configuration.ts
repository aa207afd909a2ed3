import type { Result } from './defineOperation'
import { cmdConfig } from './commands'
import { defineCommand, defineOperation, done, isDone } from './defineOperation'

/** Always read and written as a whole, because a badge may have more fields than these. */
export interface BadgeConfig {
  sys: {
    /** Shows itself as a USB disk. */
    udisk: boolean
    /** That disk is read-only. */
    usblock: boolean
    led: boolean
    /** Low-battery threshold in percent. */
    eco: number
  }
  rec: {
    codec: 'pcm' | 'wav' | 'opus'
    /** Minutes in one file. */
    seglen: number
    /** 1 the wearer, 2 everything around, 3 both. */
    recmode: number
    compress: number
    recidx: boolean
    /** 0 records as soon as the badge is switched on, 1 does not, 4 records while the badge is connected to power. */
    rectrl: number
  }
  wifi: {
    on: boolean
    /** Minutes between uploads of the log. */
    interval: number
    /** 1 FTP, 2 HTTP, 3 a service of its own. */
    tranmode: number
    ssid: string
    key: string
    ntp: boolean
  }
}

export interface Wifi { ssid: string, key: string }

export const getConfigInfo = defineCommand<BadgeConfig>(cmdConfig.GET_CONFIG, { only: 'minglue', data: {}, failed: '获取配置信息失败', unsupported: '暂不支持此设备获取配置信息' })
export const setConfigInfo = defineCommand<unknown, [config: BadgeConfig]>(cmdConfig.SET_CONFIG, { only: 'minglue', data: {}, failed: '设置配置信息失败', unsupported: '暂不支持此设备设置配置信息' })

/** Reads the configuration, changes it and writes it back. If it cannot be read, nothing is written. */
export const patchBadgeConfig = defineOperation(
  { only: 'minglue', data: {}, failed: '设置配置信息失败', unsupported: '暂不支持此设备设置配置信息' },
  async (change: (config: BadgeConfig) => void): Promise<Result> => {
    const read = await getConfigInfo()
    if (!isDone(read))
      return read
    change(read.data)
    return setConfigInfo(read.data)
  },
)

const writeWifiList = defineOperation(
  { only: 'minglue', data: {}, failed: '设置Wi-Fi列表失败', unsupported: '暂不支持此设备设置Wi-Fi列表' },
  async (list: Wifi[]): Promise<Result> => {
    const read = await getConfigInfo()
    if (!isDone(read))
      return read
    let written = 0
    for (const { ssid, key } of list.filter(({ ssid }) => ssid)) {
      Object.assign(read.data.wifi, { ssid, key })
      if (isDone(await setConfigInfo(read.data)))
        written++
    }
    if (written === list.length)
      return done({}, '设置Wi-Fi列表成功')
    return { code: '-1', data: {}, msg: written ? '设置Wi-Fi列表部分成功' : '设置Wi-Fi列表失败' }
  },
)

/** A badge stores only one network: the last one that it has accepted. */
export async function setWifiList(list: Wifi[] = []): Promise<Result> {
  return list.length ? writeWifiList(list) : { code: '-1', data: {}, msg: 'Wi-Fi列表不能为空' }
}

export const getConfigWifi = defineOperation(
  { only: 'minglue', data: {}, failed: '获取配置的Wi-Fi失败', unsupported: '暂不支持此设备获取配置的Wi-Fi' },
  async (): Promise<Result<{ wifi?: Wifi }>> => {
    const read = await getConfigInfo()
    if (!isDone(read))
      return { ...read, data: {} }
    const { ssid, key = '' } = read.data.wifi ?? {}
    return done(ssid ? { wifi: { ssid, key } } : {}, '获取配置的Wi-Fi成功')
  },
)
