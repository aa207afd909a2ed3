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

/** The own changes on top of what the server has now. What somebody else has written since stays. */
export function merged({ own, before, tried }: UnsentMemo, now: MemoWords): MemoWords {
  const isTheirs = (field: keyof MemoWords) => now[field] !== before[field] && now[field] !== tried?.[field]
  const isSaid = own.memo === before.memo || now.memo.includes(own.memo)
  const goesOn = before.memo && own.memo.startsWith(before.memo)
  const added = goesOn ? own.memo.slice(before.memo.length) : `\n${own.memo}`
  return {
    memo: isTheirs('memo') ? now.memo + (isSaid ? '' : added) : own.memo,
    reminderTime: isTheirs('reminderTime') ? now.reminderTime : own.reminderTime,
  }
}
