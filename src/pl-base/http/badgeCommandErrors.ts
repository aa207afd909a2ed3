/** The reasons why a badge command can fail, by the code in its result. */
const texts = {
  CMD_TIMEOUT: '命令执行超时',
  SEARCH_DEVICE_TIMEOUT: '搜索设备超时',
  NOT_FOUND_DEVICE: '未找到指定设备',
  INTERIOR_FAIL: '内部错误',
} as const

type Codes = { [Code in keyof typeof texts]: { code: Code, msg: string } }

export const badgeCommandErrors = Object.fromEntries(Object.entries(texts).map(([code, msg]) => [code, { code, msg }])) as Codes
