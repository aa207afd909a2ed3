import type { SpeechListener } from './speech'

const LETTER_MS = 40
let next = 0

/** Reports the next line letter by letter, as if the user had spoken it, and then nothing more. */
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
