import type { Memo } from '@/api/customerDetail'
import { mergeText } from '@/utils/joinedText'

/** The parts of a memo that users write. */
export type MemoWords = Pick<Memo, 'memo' | 'reminderTime'>

export interface UnsentMemo {
  own: MemoWords
  /** The memo on the server before the user changed it. */
  before: MemoWords
  /** What was sent, but not confirmed: the server may have saved it all the same. */
  tried?: MemoWords
}

export const wordsOf = (memo?: Partial<Memo> | null): MemoWords => ({ memo: memo?.memo ?? '', reminderTime: memo?.reminderTime ?? '' })
export const isSameMemo = (one: MemoWords, other: MemoWords) => one.memo === other.memo && one.reminderTime === other.reminderTime

/** Adds the user's own changes to the memo that the server has now, so that colleagues' changes are kept. */
export function mergeMemo({ own, before, tried }: UnsentMemo, now: MemoWords): MemoWords {
  const isOwnTime = [before, tried].some(words => words?.reminderTime === now.reminderTime)
  return {
    memo: mergeText(own.memo, before.memo, now.memo, tried?.memo),
    reminderTime: isOwnTime ? own.reminderTime : now.reminderTime,
  }
}
