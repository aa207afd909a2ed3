import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { uploads, uploadUrl } from '../core/files'
import { newId } from '../core/http'

/** The demo speech. All demo recordings consist of it; long ones repeat it. */
const speech = readFileSync(fileURLToPath(new URL('../files/speech.mp3', import.meta.url)))
const FRAME = { ms: 36, bytes: 108 }

/** Creates a file that contains only this part of the demo speech, at an address that can't be guessed. */
export function cutSound(from: number, to: number): string {
  const [first, last] = [Math.floor(from / FRAME.ms), Math.ceil(to / FRAME.ms)]
  const id = newId()
  uploads.set(id, { type: 'audio/mpeg', body: speech, start: first * FRAME.bytes, size: (last - first) * FRAME.bytes })
  return uploadUrl(id)
}
