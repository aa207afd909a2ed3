import { service } from './endpoint'
import { services } from './services'

/** When the reports for a project's managers are sent. */
export interface PaperConfig {
  hasPush: boolean
  /** "20:30". */
  pushTime: string
}
/** `pushDay`: 1 Monday to 7 Sunday. */
export interface WeekPaperConfig extends PaperConfig { pushDay: number }

const { get, post } = service(services.DEFAULT)

export const getPaperDailyConfig = get<undefined, PaperConfig>('/paper/daily-config')
export const paperDailyConfig = post<PaperConfig, null>('/paper/daily-config')
export const getPaperWeekConfig = get<undefined, WeekPaperConfig>('/paper/week-config')
export const paperWeekConfig = post<WeekPaperConfig, null>('/paper/week-config')
/** Whether the reports are sent automatically, or only after a manager has read them. */
export const getAutoConfig = get<undefined, { hasAuto: boolean }>('/paper/auto-config')
export const autoConfig = post<{ hasAuto: boolean }, null>('/paper/auto-config')
/** Sets all these settings back to the defaults. */
export const resetSend = get<undefined, null>('/paper/reset-send')
