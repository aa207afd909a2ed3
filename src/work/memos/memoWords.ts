import type { Memo } from '@/api/customerDetail'
import { diff3Merge, diffIndices, LCS } from 'node-diff3'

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

const linesIn = (text: string) => text ? text.split('\n') : []
const textOf = (lines: string[]) => lines.join('\n')
/** A figure, a date with its time, or a Latin word is one: of "10点半" and "11点" comes no "11点半". */
const wordsIn = (lines: string[]) => textOf(lines).match(/[\w:：.,/\-零一二两三四五六七八九十百千万年月日号周早上中下午晚点分半]+|\W/gu) ?? []

/** Lines that two have changed. Where even their words meet, a line that both have rewritten stands in both versions; one that was added stays below the former ones. */
function joinedLines(own: string[], before: string[], now: string[]): string[] {
  // A line that was just begun stays free for the words that follow.
  if ([...own, ...before].every(line => !line))
    return [...now, ...own.slice(before.length)]
  const parts = diff3Merge(wordsIn(own), wordsIn(before), wordsIn(now))
  if (parts.every(({ ok }) => ok))
    return [parts.flatMap(({ ok }) => ok!).join('')]
  const goesOn = before.length > 0 && before.every((line, at) => line === now[at])
  const [upper, lower] = goesOn ? [own, now] : [now, own]
  const isNew = (line: string) => !before.includes(line)
  return [...upper.filter(line => isNew(line) || lower.includes(line)), ...lower.filter(line => isNew(line) && !upper.includes(line))]
}

/** Both changes of a text stand where they were made. */
export function joined(own: string, before: string, now: string): string {
  const parts = diff3Merge(linesIn(own), linesIn(before), linesIn(now))
  return textOf(parts.flatMap(({ ok, conflict }) => ok ?? joinedLines(conflict.a, conflict.o, conflict.b)))
}

/** Where the caret belongs once its text has changed: in the same line, or, where that has changed too, among the same letters. */
export function placeIn(now: string, before: string, place: number): number {
  const upTo = before.slice(0, place).split('\n')
  const [was, is] = [before, now].map(text => text.split('\n')) as [string[], string[]]
  let same = LCS(was, is)
  while (same.buffer1index >= upTo.length)
    same = same.chain!
  if (same.buffer1index === upTo.length - 1)
    return textOf([...is.slice(0, same.buffer2index), upTo.at(-1)!]).length
  return diffIndices(before.split(''), now.split(''))
    .filter(({ buffer1: [start] }) => start < place)
    .reduce((moved, { buffer1: [start, length], buffer2: [, added] }) => moved + added - Math.min(length, place - start), place)
}

/** The own changes on top of what the server has now. What somebody else has written since stays. */
export function merged({ own, before, tried }: UnsentMemo, now: MemoWords): MemoWords {
  // A server may leave out the space at the end.
  const isTheirs = (field: keyof MemoWords) => ![before, tried].some(words => words?.[field].trimEnd() === now[field].trimEnd())
  return {
    memo: isTheirs('memo') ? joined(own.memo, before.memo, now.memo) : own.memo,
    reminderTime: isTheirs('reminderTime') ? now.reminderTime : own.reminderTime,
  }
}
