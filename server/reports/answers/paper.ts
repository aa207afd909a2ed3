import type { PaperConfig } from '@/api/paper'
import { autoConfig, getAutoConfig, getPaperDailyConfig, getPaperWeekConfig, paperDailyConfig, paperWeekConfig, resetSend } from '@/api/paper'
import { answerCockpit } from '../../cockpit/cockpit'
import { refuse } from '../../core/refusal'
import { changedSettings, changeSettings, paperSettingsOf } from '../paperSettings'

function validateConfig({ hasPush, pushTime }: Partial<PaperConfig>): PaperConfig {
  return /^(?:[01]\d|2[0-3]):[0-5]\d$/.test(pushTime ?? '') ? { hasPush: Boolean(hasPush), pushTime: pushTime! } : refuse('推送时间不正确')
}

answerCockpit(getPaperDailyConfig, (_, { estateId }) => paperSettingsOf(estateId).daily)
answerCockpit(paperDailyConfig, (config, { estateId }) => {
  changeSettings(estateId, { daily: validateConfig(config) })
  return null
})
answerCockpit(getPaperWeekConfig, (_, { estateId }) => paperSettingsOf(estateId).week)
answerCockpit(paperWeekConfig, ({ pushDay, ...config }, { estateId }) => {
  if (![1, 2, 3, 4, 5, 6, 7].includes(pushDay))
    refuse('推送日期不正确')
  changeSettings(estateId, { week: { ...validateConfig(config), pushDay } })
  return null
})
answerCockpit(getAutoConfig, (_, { estateId }) => ({ hasAuto: paperSettingsOf(estateId).hasAuto }))
answerCockpit(autoConfig, ({ hasAuto }, { estateId }) => {
  changeSettings(estateId, { hasAuto: Boolean(hasAuto) })
  return null
})
answerCockpit(resetSend, (_, { estateId }) => {
  changedSettings.delete(estateId)
  return null
})
