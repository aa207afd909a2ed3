import { get, set } from '@/kit/storage'

/** The commands that a badge understands. */
export const cmdConfig = {
  DEVICE_ID: { CMD: 0x50 },
  STOP_RECORD: { CMD: 0x59 },
  START_RECORD: { CMD: 0x5A },
  DEVICE_INFO: { CMD: 0x80 },
  WIFI_STATUS: { CMD: 0x81 },
  GET_CONFIG: { CMD: 0x82 },
  SET_CONFIG: { CMD: 0x83 },
  WIFI_LIST: { CMD: 0x87 },
  RESTART: { CMD: 0x88 },
  RECORD_LIST: { CMD: 0x89 },
  FACTORY_RESET: { CMD: 0x8A },
  UPLOAD_STATUS: { CMD: 0x8C },
  PID: { CMD: 0xA0 },
}

export type Command = typeof cmdConfig[keyof typeof cmdConfig]

/** The outcomes that the app knows. All others are reasons why the badge has refused a command. */
export const outcomes = { done: 0, recordsAlready: 24, recordsNothing: 30 }

/** Commands whose answers fill many packets, by their code in hexadecimal digits. */
export const multiPacketAnswers = [cmdConfig.RECORD_LIST.CMD.toString(16)]
/** Commands for which the badge first searches for Wi-Fi networks, which takes time. */
export const statusCmd = [cmdConfig.WIFI_LIST.CMD]

/** How long an answer may take, in ms. */
export function timeLimit({ CMD }: Command): number {
  if (multiPacketAnswers.includes(CMD.toString(16)))
    return 30000
  return statusCmd.includes(CMD) ? 15000 : 5000
}

/** The Bluetooth ids of a badge. It receives commands on RX, and answers on TX. */
export const mlConfig = {
  SERVICE: '6E400001-B5A3-F393-E0A9-E50E24DCCA9E',
  RXCharacteristic: '6E400002-B5A3-F393-E0A9-E50E24DCCA9E',
  TXCharacteristic: '6E400003-B5A3-F393-E0A9-E50E24DCCA9E',
}

const INIT_STATUS = '__MLINIT_STATUS'

/** 1 once this phone has been connected to a badge. */
export const getInitStatus = () => get<number>(INIT_STATUS) ?? 0
export const setInitStatus = (status = 1) => set(INIT_STATUS, status)
