import type { OpenOrder } from './states'
import { get, remove, set } from '@/kit/storage'
import { persistPrefix } from '@/pl-base/utils/storage'
import { badgeState } from './badgeState'

/** One entry for each badge. It stays after the app has closed or the user has signed out, because the badge may still be recording. */
const key = () => `${persistPrefix}BADGE_ORDER_${badgeState.badge.sn}`

export const getOpenOrder = () => get<OpenOrder>(key())
/** Remembers that the badge was told to record. */
export const saveStartOrder = () => set(key(), {} satisfies OpenOrder)
export const saveEndOrder = (ends: string) => set(key(), { ends } satisfies OpenOrder)
export const removeOpenOrder = () => remove(key())
