import { diff3Merge, diffIndices, LCS } from 'node-diff3'

const linesIn = (text: string) => text ? text.split('\n') : []
const textOf = (lines: string[]) => lines.join('\n')
/** Splits lines into words. A number, a time or a Latin word stays whole, so that "10点半" and "11点" are never joined to "11点半". */
const wordsIn = (lines: string[]) => textOf(lines).match(/[\w:：.,/\-零一二两三四五六七八九十百千万年月日号周早上中下午晚点分半]+|\W/gu) ?? []
const startsWith = (start: string[], whole: string[]) => start.every((part, at) => part === whole[at])

/** Joins lines that two users have changed. If both have changed the same words, both versions stay, one below the other. */
function mergeLines(local: string[], base: string[], remote: string[]): string[] {
  // The user has only added empty lines. They stay, because the user will type there next.
  if ([...local, ...base].every(line => !line))
    return [...remote, ...local.slice(base.length)]
  const parts = diff3Merge(wordsIn(local), wordsIn(base), wordsIn(remote))
  if (parts.every(({ ok }) => ok))
    return [parts.flatMap(({ ok }) => ok!).join('')]
  // The server has an earlier state of this line, and the user has only added text at its end. So the user's line contains everything.
  if (remote[0] && startsWith(wordsIn(remote), wordsIn(base)) && startsWith(wordsIn(base), wordsIn(local)))
    return local
  const added = (lines: string[]) => diffIndices(base, lines).flatMap(({ buffer2Content }) => buffer2Content)
  const goesOn = base.length > 0 && startsWith(base, remote)
  return (goesOn ? [local, remote] : [remote, local]).flatMap(added)
}

/** Merges the changes that two users have made to the text `base`. `lastSent`: the text that this user sent last without a successful answer. The server may have it all the same. */
export function mergeText(local: string, base: string, remote: string, lastSent = base): string {
  // The server may have removed a space or an empty line at the end.
  if ([base, lastSent].some(text => text.trimEnd() === remote.trimEnd()))
    return local
  const [former, sent, current] = [linesIn(base), linesIn(lastSent), linesIn(remote)]
  const added = sent.filter(line => !former.includes(line))
  const hasArrived = added.length > 0 && added.every(line => current.some(other => other.startsWith(line)))
  const parts = diff3Merge(linesIn(local), hasArrived ? sent : former, current)
  return textOf(parts.flatMap(({ ok, conflict }) => ok ?? mergeLines(conflict.a, conflict.o, conflict.b)))
}

/** The position of the caret after the text has changed. The caret stays in its line. If that line has changed as well, the caret stays between the same letters. */
export function adjustCaret(now: string, before: string, caret: number): number {
  const upTo = before.slice(0, caret).split('\n')
  const [was, is] = [before, now].map(text => text.split('\n')) as [string[], string[]]
  let same = LCS(was, is)
  while (same.buffer1index >= upTo.length)
    same = same.chain!
  if (same.buffer1index === upTo.length - 1)
    return textOf([...is.slice(0, same.buffer2index), upTo.at(-1)!]).length
  return diffIndices(before.split(''), now.split(''))
    .filter(({ buffer1: [start] }) => start < caret)
    .reduce((moved, { buffer1: [start, length], buffer2: [, added] }) => moved + added - Math.min(length, caret - start), caret)
}
