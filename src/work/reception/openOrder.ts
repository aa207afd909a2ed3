import type { OpenOrder } from './states'
import { get, remove, set } from '@/kit/storage'
import { persistPrefix } from '@/pl-base/utils/storage'
import { card } from './card'

/** One entry for each badge. It stays after the app has closed or the user has signed out, because the badge may still be recording. */
const key = () => `${persistPrefix}BADGE_ORDER_${card.badge.sn}`

export const openOrder = () => get<OpenOrder>(key())
/** The badge has been told to record. */
export const noteStart = () => set(key(), {} satisfies OpenOrder)
export const noteEnd = (ends: string) => set(key(), { ends } satisfies OpenOrder)
export const closeOrder = () => remove(key())
