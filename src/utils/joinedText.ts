import { diff3Merge, diffIndices, LCS } from 'node-diff3'

const linesIn = (text: string) => text ? text.split('\n') : []
const textOf = (lines: string[]) => lines.join('\n')
/** Splits lines into words. A number, a time or a Latin word stays whole, so that "10点半" and "11点" are never joined to "11点半". */
const wordsIn = (lines: string[]) => textOf(lines).match(/[\w:：.,/\-零一二两三四五六七八九十百千万年月日号周早上中下午晚点分半]+|\W/gu) ?? []
const begins = (start: string[], whole: string[]) => start.every((part, at) => part === whole[at])

/** Joins lines that two users have changed. If both have changed the same words, both versions stay, one below the other. */
function joinedLines(own: string[], before: string[], now: string[]): string[] {
  // The user has only added empty lines: they stay, for the words that come next.
  if ([...own, ...before].every(line => !line))
    return [...now, ...own.slice(before.length)]
  const parts = diff3Merge(wordsIn(own), wordsIn(before), wordsIn(now))
  if (parts.every(({ ok }) => ok))
    return [parts.flatMap(({ ok }) => ok!).join('')]
  // The server has an earlier state of this line, and the user has only written on since: the user's line is complete.
  if (now[0] && begins(wordsIn(now), wordsIn(before)) && begins(wordsIn(before), wordsIn(own)))
    return own
  const added = (lines: string[]) => diffIndices(before, lines).flatMap(({ buffer2Content }) => buffer2Content)
  const goesOn = before.length > 0 && begins(before, now)
  return (goesOn ? [own, now] : [now, own]).flatMap(added)
}

/** Joins what two users have made of the text `before`. `tried`: the text that this user sent last, if no successful answer came: the server may have it all the same. */
export function joined(own: string, before: string, now: string, tried = before): string {
  // The server may have removed a space or an empty line at the end.
  if ([before, tried].some(text => text.trimEnd() === now.trimEnd()))
    return own
  const [former, sent, current] = [linesIn(before), linesIn(tried), linesIn(now)]
  const added = sent.filter(line => !former.includes(line))
  const hasArrived = added.length > 0 && added.every(line => current.some(other => other.startsWith(line)))
  const parts = diff3Merge(linesIn(own), hasArrived ? sent : former, current)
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
