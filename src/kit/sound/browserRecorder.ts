import type { StartRecorder } from './recorder'
import { toFile } from '../files'
import { withWindowLock } from '../windowLock'
import { saveRecording } from './keptRecordings'
import { QUALITY } from './recorder'

/** In a browser a recording ends with its page, so there is never one to take over after a new start. */
export const isRunning = async () => false
export const recoverRecording = async () => undefined

/** The browser asks before it closes or leaves the page. Many do so for this value only. */
const warnBeforeLeaving = (event: BeforeUnloadEvent) => void (event.returnValue = true)

export const startRecorder: StartRecorder = async ({ finished, failed }, { saveAs }) => {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const recorder = new MediaRecorder(stream, { audioBitsPerSecond: QUALITY.bitRate })
  const parts: Blob[] = []
  let shouldSave = true
  if (saveAs) {
    withWindowLock(saveAs, () => new Promise(resolve => recorder.addEventListener('stop', resolve)))
    window.addEventListener('beforeunload', warnBeforeLeaving)
  }
  recorder.ondataavailable = ({ data }) => parts.push(data)
  // Comes after a failure too, with what was taken until then.
  recorder.onstop = () => {
    window.removeEventListener('beforeunload', warnBeforeLeaving)
    stream.getTracks().forEach(track => track.stop())
    if (!shouldSave)
      return
    // Firefox's recorder no longer knows its type by now.
    const type = (recorder.mimeType || parts[0]?.type || '').split(';')[0]!
    const sound = new Blob(parts, { type })
    const name = `${saveAs ?? 'recording'}.${type.endsWith('mp4') ? 'm4a' : 'webm'}`
    if (sound.size)
      finished(saveAs ? saveRecording(name, sound) : toFile(sound, name))
    else
      failed(new Error('nothing was recorded'))
  }
  recorder.start()
  return {
    stop: () => recorder.stop(),
    cancel: () => {
      shouldSave = false
      recorder.stop()
    },
  }
}
