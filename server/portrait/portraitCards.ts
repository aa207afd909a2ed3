import type { Me } from '../account/sessions'
import type { FieldSort } from '@/api/portrait'
import { drawnFields } from './distributions'

/** How a user has arranged the portrait in one project. `isNew`: the user has not opened it yet. */
interface Arrangement { cards: FieldSort[], unknown: number, isNew: boolean }

export const arrangements = new Map<string, Arrangement>()

export function arrangementOf({ userId, estateId }: Me): Arrangement {
  const key = `${userId} ${estateId}`
  if (!arrangements.has(key))
    arrangements.set(key, { cards: drawnFields.map(({ id, title }) => ({ id, fieldName: title, hasShow: true })), unknown: 1, isNew: true })
  return arrangements.get(key)!
}
