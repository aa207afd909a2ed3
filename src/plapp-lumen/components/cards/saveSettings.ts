import type { CardInfo } from '@/api/analyticsMethod'
import { cardInfoSave } from '@/api/analyticsMethod'
import { newestWrite } from '@/components/newestWrite'
import { sleep } from '@/utils/pace'

const saves = new Map<string, (config: string) => Promise<void>>()
let told: Promise<unknown> = Promise.resolve()

/** The settings of one card go one after another, also when the home has been opened anew meanwhile. */
export function saveSettings({ templateCardId = '', type, config }: CardInfo): void {
  if (!saves.has(templateCardId)) {
    saves.set(templateCardId, newestWrite(async (config: string) => {
      await cardInfoSave({ templateCardId, type, config })
      return true
    }).save)
  }
  told = Promise.all([told, saves.get(templateCardId)!(config)])
}

/** Wait for this before you read a board to edit it: otherwise it would be saved with the former settings of its cards. It takes 10 s at most, also when an answer is lost. */
export const whenSettingsTold = () => Promise.race([told, sleep(10000)])
