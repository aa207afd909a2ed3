import type { LocalFile } from '../files'
import { reactive } from 'vue'
import { createHook } from '../events'
import { toFile } from '../files'

type PlayerEvent = 'play' | 'stop' | 'ended' | 'error'

function createPlayer() {
  const audio = new Audio()
  const hooks = { play: createHook<[any?]>(), stop: createHook<[any?]>(), ended: createHook<[any?]>(), error: createHook<[any?]>() }
  audio.onended = () => hooks.ended.run()
  audio.onerror = () => audio.src && hooks.error.run(audio.error)
  return {
    get src() {
      return audio.src
    },
    set src(url: string) {
      this.stop()
      audio.src = url
    },
    play() {
      const { src } = audio
      // A start that a later one has cut short is no end of that one.
      audio.play().then(() => hooks.play.run(), () => audio.src === src && hooks.stop.run())
    },
    stop() {
      if (audio.paused)
        return
      audio.pause()
      audio.currentTime = 0
      hooks.stop.run()
    },
    on: (name: PlayerEvent, fn: (detail?: any) => void) => hooks[name].on(fn),
  }
}

/** Plays chat voices, one at a time. */
export const sharedPlayer = createPlayer()

export const recording = reactive({ running: false, seconds: 0 })

let recorder: MediaRecorder | undefined
let cancelled = false

/** Resolves once sound is taken; `done` comes once, when the recording ends or has lasted `max` seconds. */
export async function record({ max, done }: { max: number, done: (sound: { file: LocalFile, ms: number }) => void }): Promise<void> {
  if (recorder)
    throw new Error('busy')
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const chunks: Blob[] = []
  const start = Date.now()
  const own = recorder = new MediaRecorder(stream)
  cancelled = false
  const clock = setInterval(() => {
    recording.seconds = Math.floor((Date.now() - start) / 1000)
    if (recording.seconds >= max)
      stopRecording()
  }, 200)
  own.ondataavailable = ({ data }) => chunks.push(data)
  own.onstop = () => {
    clearInterval(clock)
    stream.getTracks().forEach(track => track.stop())
    recorder = undefined
    Object.assign(recording, { running: false, seconds: 0 })
    if (!cancelled)
      done({ file: toFile(new Blob(chunks, { type: own.mimeType }), 'voice.webm'), ms: Date.now() - start })
  }
  own.start()
  recording.running = true
}

export const stopRecording = () => void (recorder?.state === 'recording' && recorder.stop())

export function cancelRecording(): void {
  cancelled = true
  stopRecording()
}
