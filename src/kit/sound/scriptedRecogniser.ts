import type { SpeechListener } from './speech'

const LETTER_MS = 40
let next = 0

/** Says the next line, letter by letter, and is then silent. */
export function recognise(lines: string[], { partial, final, end }: SpeechListener) {
  const line = lines[next++ % lines.length]!
  let letterCount = 0
  const speaking = setInterval(() => {
    partial(line.slice(0, ++letterCount))
    if (letterCount < line.length)
      return
    clearInterval(speaking)
    final(line)
  }, LETTER_MS)
  return {
    stop: () => {
      clearInterval(speaking)
      end()
    },
  }
}
