import type { OpenCommand } from './states'
import { get, remove, set } from '@/kit/storage'
import { persistPrefix } from '@/pl-base/utils/storage'
import { badgeState } from './badgeState'

/** One entry for each badge. It stays after the app has closed or the user has signed out, because the badge may still be recording. */
const key = () => `${persistPrefix}BADGE_ORDER_${badgeState.badge.sn}`

export const getOpenCommand = () => get<OpenCommand>(key())
/** Remembers that the badge was told to record. */
export const saveStartCommand = (isUnconfirmed = false) => set(key(), { isUnconfirmed } satisfies OpenCommand)
export const saveEndCommand = (ends: string) => set(key(), { ends } satisfies OpenCommand)
export const removeOpenCommand = () => remove(key())
