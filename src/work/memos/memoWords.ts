import type { Memo } from '@/api/customerDetail'
import { mergeText } from '@/utils/joinedText'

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
export const isSameMemo = (one: MemoWords, other: MemoWords) => one.memo === other.memo && one.reminderTime === other.reminderTime

/** Puts the user's own changes on top of what the server has now, so that the changes of colleagues stay. */
export function mergeMemo({ own, before, tried }: UnsentMemo, now: MemoWords): MemoWords {
  const isOwnTime = [before, tried].some(words => words?.reminderTime === now.reminderTime)
  return {
    memo: mergeText(own.memo, before.memo, now.memo, tried?.memo),
    reminderTime: isOwnTime ? own.reminderTime : now.reminderTime,
  }
}
