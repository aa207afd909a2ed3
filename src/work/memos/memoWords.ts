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

interface Change { from: number, to: number, text: string }

/** Where a text differs from the former one, and what stands there now. */
function changeOf(before: string, now: string): Change {
  const shorter = Math.min(before.length, now.length)
  let [from, kept] = [0, 0]
  while (from < shorter && before[from] === now[from])
    from++
  while (kept < shorter - from && before.at(-1 - kept) === now.at(-1 - kept))
    kept++
  return { from, to: before.length - kept, text: now.slice(from, now.length - kept) }
}

/** Nothing where they meet. A line that was added stays below the former ones, whatever became of these. */
function inPlace(before: string, first: Change, second: Change): string | undefined {
  if (first.to < second.from || (first.to === second.from && second.text.startsWith('\n')))
    return (before.slice(0, first.from) + first.text + before.slice(first.to, second.from) + second.text + before.slice(second.to)).replace(/^\n/, '')
}

/** Both changes stand where they were made. Where they meet, the lines of both do, one below the other. */
export function joined(own: string, before: string, now: string): string {
  if (own === before)
    return now
  if (now === before)
    return own
  const [mine, theirs] = [changeOf(before, own), changeOf(before, now)]
  const both = inPlace(before, mine, theirs) ?? inPlace(before, theirs, mine)
  if (both !== undefined)
    return both
  const [my, former, their] = [own, before, now].map(text => text.split('\n')) as [string[], string[], string[]]
  if (former.length > 1 && my.length === former.length && their.length === former.length)
    return former.map((line, at) => joined(my[at]!, line, their[at]!)).join('\n')
  const start = before.slice(0, Math.min(mine.from, theirs.from)).lastIndexOf('\n') + 1
  const rest = before.slice(Math.max(mine.to, theirs.to)).replace(/^.*/, '')
  const [ownLines, otherLines] = [own, now].map(text => text.slice(start, text.length - rest.length)) as [string, string]
  if (otherLines.includes(ownLines))
    return now
  // A server may leave out the space at the end.
  return ownLines.includes(otherLines) ? own : `${now.slice(0, start)}${otherLines}\n${ownLines}${rest}`
}

/** The own changes on top of what the server has now. What somebody else has written since stays. */
export function merged({ own, before, tried }: UnsentMemo, now: MemoWords): MemoWords {
  const isTheirs = (field: keyof MemoWords) => now[field] !== before[field] && now[field] !== tried?.[field]
  return {
    memo: isTheirs('memo') ? joined(own.memo, before.memo, now.memo) : own.memo,
    reminderTime: isTheirs('reminderTime') ? now.reminderTime : own.reminderTime,
  }
}
