import type { Memo } from '@/api/customerDetail'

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

/** A line that was added below the former words stays below them, whatever became of these. */
function joined(own: string, before: string, now: string): string {
  if (own === before || now.includes(own))
    return now
  // A server may leave out the space at the end.
  if (own.includes(now))
    return own
  if (before && now.startsWith(`${before}\n`))
    return own + now.slice(before.length)
  return now + (before && own.startsWith(before) ? own.slice(before.length) : `\n${own}`)
}

/** The own changes on top of what the server has now. What somebody else has written since stays. */
export function merged({ own, before, tried }: UnsentMemo, now: MemoWords): MemoWords {
  const isTheirs = (field: keyof MemoWords) => now[field] !== before[field] && now[field] !== tried?.[field]
  return {
    memo: isTheirs('memo') ? joined(own.memo, before.memo, now.memo) : own.memo,
    reminderTime: isTheirs('reminderTime') ? now.reminderTime : own.reminderTime,
  }
}
