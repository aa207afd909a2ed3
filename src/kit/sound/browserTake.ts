import type { StartTake } from './recorder'
import { toFile } from '../files'

export const startTake: StartTake = async (finished) => {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const recorder = new MediaRecorder(stream)
  const parts: Blob[] = []
  let wanted = true
  recorder.ondataavailable = ({ data }) => parts.push(data)
  recorder.onstop = () => {
    stream.getTracks().forEach(track => track.stop())
    const type = recorder.mimeType.split(';')[0]!
    if (wanted)
      finished(toFile(new Blob(parts, { type }), type.endsWith('mp4') ? 'recording.m4a' : 'recording.webm'))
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
