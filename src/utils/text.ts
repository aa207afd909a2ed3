const widthOfOne = (character: string) => character < '\x80' ? 1 : 2
/** A wide character, such as a Chinese one, counts two. */
export const widthOf = (text: string) => [...text].reduce((width, character) => width + widthOfOne(character), 0)

/** The first `count` characters of the text. An emoji counts as one character. */
export const firstCharacters = (text: string | undefined, count: number) => [...text ?? ''].slice(0, count).join('')

/** The longest beginning of the text that is narrower than `limit`. Characters are never cut. */
export function cutByWidth(text: string, limit: number): string {
  let width = 0
  let kept = ''
  for (const character of text) {
    width += widthOfOne(character)
    if (width >= limit)
      break
    kept += character
  }
  return kept
}
