import type { PaperConfig, WeekPaperConfig } from '@/api/paper'

/** When the real servers send the reports for managers. This back end only saves these settings. */
export interface PaperSettings { daily: PaperConfig, week: WeekPaperConfig, hasAuto: boolean }

const defaultSettings: PaperSettings = {
  daily: { hasPush: true, pushTime: '20:30' },
  week: { hasPush: true, pushTime: '09:00', pushDay: 1 },
  hasAuto: false,
}

/** By project. Contains only projects whose settings were changed. */
export const changedSettings = new Map<string, PaperSettings>()
export const paperSettingsOf = (estateId: string) => changedSettings.get(estateId) ?? defaultSettings
export function changeSettings(estateId: string, change: Partial<PaperSettings>): void {
  changedSettings.set(estateId, { ...paperSettingsOf(estateId), ...change })
}
