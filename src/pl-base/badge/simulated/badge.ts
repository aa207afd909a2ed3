import type { Answer } from '../channel'
import type { DeviceInfo } from '../commandOperations'
import type { BadgeConfig } from '../configuration'
import { fromDate } from '@/utils/date'
import { demoNetworks } from '@/utils/demoBadges'
import { cmdConfig, outcomes } from '../commands'

const TRANSFER_MS = 20000
const UNKNOWN_COMMAND = 1

function factorySettings(): BadgeConfig {
  return {
    sys: { udisk: false, usblock: true, led: true, eco: 10 },
    rec: { codec: 'opus', seglen: 30, recmode: 3, compress: 8, recidx: true, rectrl: 1 },
    wifi: { on: true, interval: 10, tranmode: 2, ssid: '', key: '', ntp: true },
  }
}

/** Two days of recordings wait on a badge when the app starts. */
const HOURS_AGO = [50, 47, 28, 26, 23, 4, 2]

/** Creates a simulated badge. As long as the app runs, it records, joins networks, uploads its recordings and answers commands. */
export function createBadge({ deviceNo, electricity, initStatus }: { deviceNo: string, electricity: number, initStatus: number }) {
  const nameFile = (time: number) => `${deviceNo}_${fromDate(time, 'yyyyMMddhhmmss')}_1.opus`

  const [network] = demoNetworks
  let config = factorySettings()
  if (initStatus)
    Object.assign(config.wifi, { ssid: network!.name, key: network!.password })
  let files = HOURS_AGO.map(hours => nameFile(Date.now() - hours * 3600000))
  let recordingSince = 0
  let joined = ''
  let upload = { code: 0, file: '' }

  function endRecording(): void {
    if (recordingSince)
      files.push(nameFile(recordingSince))
    recordingSince = 0
    transfer()
  }

  /** Uploads one file after the other, the oldest first, while the badge is on a network. */
  function transfer(): void {
    const [file] = files
    if (!file || !joined || upload.code === 1)
      return
    upload = { code: 1, file }
    setTimeout(() => {
      upload = { code: joined ? 2 : 3, file }
      if (joined)
        files = files.filter(other => other !== file)
      transfer()
    }, TRANSFER_MS)
  }

  /** Switches the badge on. New settings take effect only here. */
  function powerOn(): void {
    const { on, ssid, key } = config.wifi
    joined = on && demoNetworks.some(({ name, password }) => name === ssid && password === key) ? ssid : ''
    endRecording()
    if (config.rec.rectrl === 0)
      recordingSince = Date.now()
  }
  powerOn()

  const answers: Record<number, (body: any) => unknown> = {
    [cmdConfig.DEVICE_ID.CMD]: () => deviceNo,
    [cmdConfig.DEVICE_INFO.CMD]: (): DeviceInfo => ({ version: '1.2.6', power: electricity, recording: recordingSince ? 1 : 0 }),
    [cmdConfig.START_RECORD.CMD]: () => void (recordingSince = Date.now()),
    [cmdConfig.STOP_RECORD.CMD]: endRecording,
    [cmdConfig.GET_CONFIG.CMD]: () => config,
    [cmdConfig.SET_CONFIG.CMD]: (changed: BadgeConfig) => void (config = changed),
    [cmdConfig.WIFI_STATUS.CMD]: () => ({ connect: joined ? 1 : 0, ssid: joined }),
    [cmdConfig.WIFI_LIST.CMD]: () => demoNetworks.map(({ name, rssi }) => ({ ssid: name, rssi })),
    [cmdConfig.UPLOAD_STATUS.CMD]: () => upload,
    [cmdConfig.RECORD_LIST.CMD]: () => files.map(nm => ({ nm })),
    [cmdConfig.RESTART.CMD]: () => {},
    [cmdConfig.FACTORY_RESET.CMD]: () => {
      config = factorySettings()
      files = []
    },
  }

  function answer(command: number, body?: unknown): Answer {
    if (command === cmdConfig.START_RECORD.CMD && recordingSince)
      return { outcome: outcomes.recordsAlready, data: undefined }
    if (command === cmdConfig.STOP_RECORD.CMD && !recordingSince)
      return { outcome: outcomes.recordsNothing, data: undefined }
    const run = answers[command]
    return run ? { outcome: outcomes.done, data: run(body) } : { outcome: UNKNOWN_COMMAND, data: undefined }
  }

  return { answer, powerOn }
}
