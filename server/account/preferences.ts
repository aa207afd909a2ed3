import type { Preference } from '@/api/report'
import { refuse } from '../core/refusal'

/** Which sections of a report its readers want to see. */
export const sections = {
  weekly: ['visitCus', 'audioCover', 'scriptRate', 'demandRate', 'saleMange'],
  daily: ['visitCus', 'audioCover', 'saleMange'],
}
type Kind = keyof typeof sections

/** By report and reader. Whoever has been asked has an entry. */
export const preferences = new Map<string, string[] | undefined>()

/** Says only once that they were never asked: whoever gives the question up is left in peace. */
export function preferenceOf(kind: Kind, userId: string): Preference {
  const key = `${kind} ${userId}`
  const ifFirst = !preferences.has(key)
  const select = preferences.get(key)
  preferences.set(key, select)
  return { select, ifFirst }
}

export function prefer(kind: Kind, userId: string, keys: string[]): void {
  if (!keys.length || !keys.every(key => sections[kind].includes(key)))
    refuse('请至少选择一项')
  preferences.set(`${kind} ${userId}`, keys)
}
