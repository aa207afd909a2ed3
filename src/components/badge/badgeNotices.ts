interface Content {
  title: string
  text?: string
  /** The sign above the title. Without it, most notices show a picture of the badge. */
  icon?: 'success' | 'failure' | 'busy'
  /** Labels of the buttons. */
  negative?: string
  positive?: string
  dangerous?: true
}

const SUPPORT = '联系客服'
const REMIND = '提醒销售顾问'
const nearPhone = '请确认工牌处于开机状态后，手机靠近工牌，'
const inReach = '请确认工牌处于开机状态后，并处于网络覆盖范围内，'
const notConnected = '当前工牌设备无连接，无法正常使用'
const syncing = '当前网络已连接，录音正在同步'

/** All notices of the badge pages: about a badge, its recordings and their upload. */
export const badgeNotices = {
  'not-started': { title: '手机蓝牙未开启', text: '请打开手机蓝牙，将工牌靠近手机，工牌将自动连接手机蓝牙', positive: '前往开启蓝牙' },
  'not-allowed': { title: '开启蓝牙权限', text: '为确保您能够完整体验本应用的功能，我们需要访问您设备的蓝牙', positive: '去设置' },
  'not-connected': { title: '工牌设备无连接', text: notConnected, negative: SUPPORT, positive: '尝试再次连接' },
  'connecting': { title: '连接中，请稍等', icon: 'busy' },
  'connect-fail-after-connecting': { title: '工牌设备无连接', text: notConnected, icon: 'failure', negative: SUPPORT, positive: '尝试再次连接' },
  'connect-failed': { title: '连接失败', text: '当前无法连接到设备，可尝试将工牌放置在充电仓', icon: 'failure' },
  'connect-success': { title: '连接成功', text: syncing, icon: 'success' },
  'restart-device': { title: '重启设备', text: '请拨动工牌上开关按钮重启设备，并确认进入案场无线网络区域，重启后将自动连接\nWi-Fi', negative: '我知道了' },
  'restart-device-ble': { title: '重启设备', text: '请拨动工牌上开关按钮重启设备，并确认工牌已经重启', negative: '我知道了' },

  'dudu-event-hint': { title: '手动开始/结束录音', text: '请确认工牌处于开机状态，短按开关机按钮开始录音或结束录音' },
  'dudu-not-connected': { title: '工牌设备无网络连接', text: '重启工牌后将自动连接网络，重试后如还未连接成功\n请联系客服处理', positive: SUPPORT },
  'dudu-connected': { title: '连接完成', text: syncing, icon: 'success' },

  'not-associated': { title: '接访单暂未关联', text: '暂无接访单与本次接访匹配，请稍等接访单同步', positive: '查看录音' },
  'not-synced': { title: '暂未同步录音', text: '你可以尝试以下解决方式：' },
  'syncing': { title: '网络连接完成，录音同步中', text: '当前网络已连接，请稍等录音正在同步' },

  'recording-failed': { title: '开启录音失败', text: `${nearPhone}重新开始接待`, icon: 'failure', negative: SUPPORT, positive: '重新开始接待' },
  'end-recording-failed': { title: '结束录音失败', text: `${nearPhone}重新结束接待`, icon: 'failure', negative: SUPPORT, positive: '重新结束接待', dangerous: true },
  'consultant-recording-failed': { title: '开启录音失败', text: `${inReach}重新开始接待`, icon: 'failure', negative: REMIND, positive: '重新开始接待' },
  'consultant-end-recording-failed': { title: '结束录音失败', text: `${inReach}重新结束接待`, icon: 'failure', negative: REMIND, positive: '重新结束接待' },
} satisfies Record<string, Content>

export type NoticeType = keyof typeof badgeNotices

export interface BadgeNotice {
  type: NoticeType
  onPositive?: () => unknown
  onNegative?: () => unknown
  /** The buttons do not close the notice: the page changes or closes it. */
  stays?: boolean
  /** As soon as this returns false, the notice closes by itself. */
  isStillValid?: () => boolean
  /** False hides the button that reminds the consultant, because the user is the consultant. */
  showRemind?: boolean
}

export const contentOf = (type: NoticeType): Content => badgeNotices[type]
