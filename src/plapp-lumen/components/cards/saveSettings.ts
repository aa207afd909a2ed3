import type { CardInfo } from '@/api/analyticsMethod'
import { cardInfoSave } from '@/api/analyticsMethod'
import { createLatestWriter } from '@/components/createLatestWriter'
import { sleep } from '@/utils/pace'

const saves = new Map<string, (config: string) => Promise<void>>()
let allSaves: Promise<unknown> = Promise.resolve()

/** The settings of one card are saved one after another, even if the home has been opened again meanwhile. */
export function saveSettings({ templateCardId = '', type, config }: CardInfo): void {
  if (!saves.has(templateCardId)) {
    saves.set(templateCardId, createLatestWriter(async (config: string) => {
      await cardInfoSave({ templateCardId, type, config })
      return true
    }).save)
  }
  allSaves = Promise.all([allSaves, saves.get(templateCardId)!(config)])
}

/** Wait for this before you read a board to edit it: otherwise it would be saved with the former settings of its cards. It takes 10 s at most, also when an answer is lost. */
export const whenSettingsSaved = () => Promise.race([allSaves, sleep(10000)])
