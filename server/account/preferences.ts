import type { Preference } from '@/api/report'
import { refuse } from '../core/refusal'

/** The sections of each report that its readers can choose. */
export const sections = {
  weekly: ['visitCus', 'audioCover', 'scriptRate', 'demandRate', 'saleMange'],
  daily: ['visitCus', 'audioCover', 'saleMange'],
}
type Kind = keyof typeof sections

/** The sections that a user has chosen, by report and user. A user who was asked but hasn't chosen has an entry without sections. */
export const preferences = new Map<string, string[] | undefined>()

/** `ifFirst` makes the app ask users which sections they want. It is true only once: users who close the question aren't asked again. */
export function preferenceOf(kind: Kind, userId: string): Preference {
  const key = `${kind} ${userId}`
  const ifFirst = !preferences.has(key)
  const select = preferences.get(key)
  preferences.set(key, select)
  return { select, ifFirst }
}

export function savePreference(kind: Kind, userId: string, keys: string[]): void {
  if (!keys.length || !keys.every(key => sections[kind].includes(key)))
    refuse('请至少选择一项')
  preferences.set(`${kind} ${userId}`, keys)
}
