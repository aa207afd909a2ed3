/** As many whole characters as stay narrower than `limit`; a wide one, such as a Chinese one, counts two. */
export function cutByWidth(text: string, limit: number): string {
  let width = 0
  let kept = ''
  for (const character of text) {
    width += character < '\x80' ? 1 : 2
    if (width >= limit)
      break
    kept += character
  }
  return kept
}
