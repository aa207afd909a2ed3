export interface Piece { text: string, marked: boolean }

const escapeRegExp = (word: string) => word.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&')

/** Finds the words in the text, in the order of the text. A word that overlaps another one found before is left out. */
function findMarks(text: string, words: string[], every: boolean): [from: number, to: number][] {
  const places: [number, number][] = []
  for (const word of words.filter(Boolean)) {
    const positions = every ? [...text.matchAll(new RegExp(escapeRegExp(word), 'gi'))].map(({ index }) => index) : [text.indexOf(word)]
    for (const at of positions) {
      if (at >= 0 && !places.some(([from, to]) => at < to && at + word.length > from))
        places.push([at, at + word.length])
    }
  }
  return places.sort(([a], [b]) => a - b)
}

/**
 * Splits a text at the searched words, so that they can be marked: at the first occurrence of each word in the same
 * letter case, or with `every` at all occurrences in any letter case. Words are plain text, not patterns.
 */
export function splitByKey(text = '', key: string | string[], every = false): Piece[] {
  const pieces: Piece[] = []
  let done = 0
  for (const [from, to] of findMarks(text, [key].flat(), every)) {
    pieces.push({ text: text.slice(done, from), marked: false }, { text: text.slice(from, to), marked: true })
    done = to
  }
  return [...pieces, { text: text.slice(done), marked: false }].filter(piece => piece.text)
}

/** The part of a long sentence around the first hit, in any letter case. Dots show where text is left out. */
export function excerpt(text = '', key: string, length = 18): string {
  const from = Math.max(0, text.toLowerCase().indexOf(key.toLowerCase()) - Math.ceil((length - key.length) / 2))
  // One character more takes no more room than the dots.
  const to = text.length > from + length + 1 ? from + length : text.length
  return `${from ? '...' : ''}${text.slice(from, to)}${to < text.length ? '...' : ''}`
}
