import { service } from './endpoint'
import { services } from './services'

/** When the management's papers go out, and what they hold. */
const { get, post } = service(services.DEFAULT)

export const getPaperDailyConfig = get<object>('/paper/daily-config')
export const paperDailyConfig = post<object>('/paper/daily-config')
export const getPaperWeekConfig = get<object>('/paper/week-config')
export const paperWeekConfig = post<object>('/paper/week-config')
export const getAutoConfig = get<object>('/paper/auto-config')
export const autoConfig = post<object>('/paper/auto-config')
export const resetSend = get<object>('/paper/reset-send')
