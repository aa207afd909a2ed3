import type { StartRecorder } from './recorder'
import { toFile } from '../files'
import { withWindowLock } from '../windowLock'
import { saveRecording } from './keptRecordings'
import { QUALITY } from './recorder'

/** In a browser, a recording ends when the app is closed or reloaded, so there is nothing to resume afterwards. */
export const isRunning = async () => false
export const recoverRecording = async () => undefined

/** Makes the browser ask the user before it closes or leaves the page. Many browsers do so only if `returnValue` is set. */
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
  // Also called after a failure, with the sound that was recorded until then.
  recorder.onstop = () => {
    window.removeEventListener('beforeunload', warnBeforeLeaving)
    stream.getTracks().forEach(track => track.stop())
    if (!shouldSave)
      return
    // In Firefox, the recorder's `mimeType` is already empty.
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
