import type { Command } from './commands'
import type { BadgeConfig } from './configuration'
import type { Result } from './defineOperation'
import { logFailure } from '../utils/log'
import { cmdConfig, outcomes } from './commands'
import { isConnected, sendCommand } from './connection'
import { defineCommand, done } from './defineOperation'

/** `already`: the outcome if the badge was already recording, or already not recording. It counts as a success. */
function defineRecordingCommand(command: Command, already: number, failed: string, data: unknown) {
  return async (): Promise<Result> => {
    try {
      const { outcome } = await sendCommand(command)
      if ([outcomes.done, already].includes(outcome))
        return done({})
    }
    catch (error) {
      logFailure(`badge: ${failed}`, error)
      if (isConnected())
        return { code: '-1', data, msg: failed }
    }
    return isConnected() ? { code: -1, data: {}, msg: 'success' } : { code: 'DEVICE_OFFLINE', data: {}, msg: '设备未连接' }
  }
}

export const startRecord = defineRecordingCommand(cmdConfig.START_RECORD, outcomes.recordsAlready, '开始录音失败', {})
export const stopRecord = defineRecordingCommand(cmdConfig.STOP_RECORD, outcomes.recordsNothing, '停止录音失败', 1)

export interface DeviceInfo {
  version: string
  /** Battery in percent. */
  power: number
  /** 1 while it records. */
  recording: number
}

export const getRecordStatus = defineCommand(cmdConfig.DEVICE_INFO, { data: 1, failed: '获取设备录音状态失败' }, (info: DeviceInfo) => info.recording)
export const getDevicePower = defineCommand(cmdConfig.DEVICE_INFO, { data: '0', failed: '获取电量失败' }, (info: DeviceInfo) => info.power)

export const reFactory = defineCommand(cmdConfig.FACTORY_RESET, { only: 'ftr', data: '0', failed: '重置失败', unsupported: '暂不支持此设备重置' })

const partner = (failed: string, unsupported: string, data: unknown = '0') => ({ only: 'minglue' as const, data, failed, unsupported })

export const restartCard = defineCommand(cmdConfig.RESTART, partner('重启失败', '暂不支持此设备重启'))
export const getDeviceName = defineCommand<string>(cmdConfig.DEVICE_ID, partner('获取设备名称失败', '暂不支持此设备获取设备名称'))
export const getDeviceVersion = defineCommand(cmdConfig.DEVICE_INFO, partner('获取设备版本号失败', '获取设备版本号失败'), (info: DeviceInfo) => info.version)
/** The badge's `rectrl`. 0: it records as soon as it is switched on. */
export const getAutoRecordStatus = defineCommand(cmdConfig.GET_CONFIG, partner('获取自动录制状态失败', '暂不支持此设备获取自动录制状态'), (config: BadgeConfig) => config.rec.rectrl)
/** `connect` is 1 if the badge is connected to a network. */
export const getWifiStatus = defineCommand<{ connect: number, ssid: string }>(cmdConfig.WIFI_STATUS, partner('Wi-Fi状态获取失败', '暂不支持此设备获取Wi-Fi状态', {}))
/** The networks that the badge sees, with their strength in dBm. */
export const getWifiList = defineCommand<{ ssid: string, rssi: number }[]>(cmdConfig.WIFI_LIST, partner('Wi-Fi列表获取失败', '暂不支持此设备获取Wi-Fi列表', []))
/** `code`: 0 idle, 1 transferring, 2 the last file has arrived, 3 it has not. */
export const getUploadStatus = defineCommand<{ code: number, file: string }>(cmdConfig.UPLOAD_STATUS, partner('获取上传状态失败', '暂不支持此设备获取上传状态'))
/** `nm` is the file's name. Between its first two "_", it contains the start of the recording as yyyyMMddHHmmss. */
export const getRecordList = defineCommand<{ nm: string }[]>(cmdConfig.RECORD_LIST, partner('获取录音文件列表失败', '暂不支持此设备获取录音文件列表', {}))
