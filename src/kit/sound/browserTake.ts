import type { StartTake } from './recorder'
import { toFile } from '../files'
import { oneWindow } from '../windows'
import { keepRecording } from './keptRecordings'
import { QUALITY } from './recorder'

/** In a browser a recording ends with its page, so there is never one to take over after a new start. */
export const isRunning = async () => false
export const keepEnded = async () => undefined

/** The browser asks before it closes or leaves the page. Many do so for this value only. */
const askFirst = (event: BeforeUnloadEvent) => void (event.returnValue = true)

export const startTake: StartTake = async ({ finished, failed }, { keepAs }) => {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const recorder = new MediaRecorder(stream, { audioBitsPerSecond: QUALITY.bitRate })
  const parts: Blob[] = []
  let wanted = true
  if (keepAs) {
    oneWindow(keepAs, () => new Promise(resolve => recorder.addEventListener('stop', resolve)))
    window.addEventListener('beforeunload', askFirst)
  }
  recorder.ondataavailable = ({ data }) => parts.push(data)
  // Comes after a failure too, with what was taken until then.
  recorder.onstop = () => {
    window.removeEventListener('beforeunload', askFirst)
    stream.getTracks().forEach(track => track.stop())
    if (!wanted)
      return
    // Firefox's recorder no longer knows its type by now.
    const type = (recorder.mimeType || parts[0]?.type || '').split(';')[0]!
    const sound = new Blob(parts, { type })
    const name = `${keepAs ?? 'recording'}.${type.endsWith('mp4') ? 'm4a' : 'webm'}`
    if (sound.size)
      finished(keepAs ? keepRecording(name, sound) : toFile(sound, name))
    else
      failed(new Error('nothing was recorded'))
  }
  recorder.start()
  return {
    stop: () => recorder.stop(),
    cancel: () => {
      wanted = false
      recorder.stop()
    },
  }
}
