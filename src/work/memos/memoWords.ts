import type { Memo } from '@/api/customerDetail'
import { diff3Merge } from 'node-diff3'

/** What users write of a memo. */
export type MemoWords = Pick<Memo, 'memo' | 'reminderTime'>

export interface UnsentMemo {
  own: MemoWords
  /** What the server had when they were written. */
  before: MemoWords
  /** Sent without a good answer: it may have arrived all the same. */
  tried?: MemoWords
}

export const wordsOf = (memo?: Partial<Memo> | null): MemoWords => ({ memo: memo?.memo ?? '', reminderTime: memo?.reminderTime ?? '' })
export const isSame = (one: MemoWords, other: MemoWords) => one.memo === other.memo && one.reminderTime === other.reminderTime

/** A figure, a time or a Latin word is one: of "10:30" and "11:00" comes no "11:30". */
const wordsIn = (text: string) => text.match(/\w[\w.,:/-]*|\W/gu) ?? []

/** Lines that two have changed. Where even their words meet, both versions stand, one below the other; a line that was added stays below the former ones. */
function joinedLines(own: string, before: string, now: string): string {
  const parts = diff3Merge(wordsIn(own), wordsIn(before), wordsIn(now))
  if (parts.every(({ ok }) => ok))
    return parts.flatMap(({ ok }) => ok!).join('')
  const former = `${before}\n`
  if (now.startsWith(former))
    return [own, now.slice(former.length)].filter(Boolean).join('\n')
  if (own.startsWith(former))
    return [now, own.slice(former.length)].filter(Boolean).join('\n')
  if (now.includes(own))
    return now
  // A server may leave out the space at the end.
  return own.includes(now) ? own : `${now}\n${own}`
}

/** Both changes of a text stand where they were made. */
export function joined(own: string, before: string, now: string): string {
  const parts = diff3Merge(own, before, now, { stringSeparator: '\n' })
  const textOf = (lines: string[]) => lines.join('\n')
  return textOf(parts.flatMap(({ ok, conflict }) => ok ?? joinedLines(textOf(conflict.a), textOf(conflict.o), textOf(conflict.b))))
}

/** The own changes on top of what the server has now. What somebody else has written since stays. */
export function merged({ own, before, tried }: UnsentMemo, now: MemoWords): MemoWords {
  const isTheirs = (field: keyof MemoWords) => now[field] !== before[field] && now[field] !== tried?.[field]
  return {
    memo: isTheirs('memo') ? joined(own.memo, before.memo, now.memo) : own.memo,
    reminderTime: isTheirs('reminderTime') ? now.reminderTime : own.reminderTime,
  }
}
