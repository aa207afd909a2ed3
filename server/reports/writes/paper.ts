import { autoConfig, paperDailyConfig, paperWeekConfig, resetSend } from '@/api/paper'
import { changes, manager } from '../../core/writes'

const byManager = { by: manager }

export default [
  changes(paperDailyConfig, { hasPush: true, pushTime: '21:00' }, byManager),
  changes(paperWeekConfig, { hasPush: true, pushTime: '08:30', pushDay: 2 }, byManager),
  changes(autoConfig, { hasAuto: true }, byManager),
  changes(resetSend, async ask => void await ask(autoConfig, { hasAuto: true }), byManager),
]
