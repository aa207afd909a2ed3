import type { OpenOrder } from './states'
import { get, remove, set } from '@/kit/storage'
import { persistPrefix } from '@/pl-base/utils/storage'
import { card } from './card'

/** Outlives the app and the login: the badge may go on recording when both have ended. */
const KEY = `${persistPrefix}BADGE_ORDER`

export function openOrder(): OpenOrder | undefined {
  const open = get<OpenOrder>(KEY)
  return open?.sn === card.badge.sn ? open : undefined
}

/** The badge has been told to record. */
export const noteStart = () => set(KEY, { sn: card.badge.sn } satisfies Partial<OpenOrder>)
export const noteEnd = (ends: string) => set(KEY, { sn: card.badge.sn, ends } satisfies Partial<OpenOrder>)
export const closeOrder = () => remove(KEY)
