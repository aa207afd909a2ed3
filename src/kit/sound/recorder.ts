import type { Stop } from '../events'
import type { LocalFile } from '../files'
import { reactive, readonly } from 'vue'
import { isNative } from '../native'
import { beforeJump } from '../pages'
import { askPermission } from '../permissions'
import { takeMicrophone } from './microphone'
import { pausePlayback } from './player'

/** `ms` is the length of the recorded sound, without interruptions by phone calls. */
export interface Recorded<File = LocalFile> { file: File, ms: number }

/** A recording that is stored: `readSavedRecording` reads it by this name. It is not read at once, because a long recording takes a while, and the app may end meanwhile. */
export type SavedFile = Pick<LocalFile, 'name'>

/** Controls a running recording. Only the code that has started the recording gets this. */
export interface ActiveRecording { stop: () => void, cancel: () => void }

/** `finished` or `failed` is called at the end, also when the system ends the recording. `ms` is the length, if the phone has measured it. */
export interface RecorderListeners {
  finished: (file: LocalFile | Promise<LocalFile | SavedFile>, ms?: number) => void
  failed: (reason: unknown) => void
  /** Called when a phone call interrupts the recording, and when the recording continues. */
  paused: (now: boolean) => void
}
export interface RecorderOptions {
  /** The notice that an Android phone shows during the recording. */
  notice?: string
  /** The file gets this name with an extension. It stays stored after the app has ended, until it is removed: see `readSavedRecording`. */
  saveAs?: string
}
/** `running`: the phone is still recording from before the app was restarted. */
export type StartRecorder = (listeners: RecorderListeners, options: RecorderOptions, running?: boolean) => Promise<ActiveRecording>

/** Called once, unless the recording is cancelled or fails. */
type Done<File> = (recorded: Recorded<File>) => void

export type RecordOptions = RecorderOptions & {
  maxSeconds: number
  /** The recording continues when its page closes and while the phone is locked. */
  inBackground?: true
  /** Called in place of `done` when a recording that had begun is lost. */
  failed?: (reason: unknown) => void
} & ({ saveAs?: undefined, done: Done<LocalFile> } | { saveAs: string, done: Done<SavedFile> })

/** `paused`: the recording has not ended, but no sound is recorded, for example during a phone call. */
const state = reactive({ running: false, paused: false, seconds: 0 })
export const recording = readonly(state)

/** Speech needs no more, and an hour of it is uploaded in five minutes on a slow connection. */
export const QUALITY = { bitRate: 32000, sampleRate: 16000 }

/** The code that records on this phone or in this browser. If it is fetched ahead, the user can record without a network, too. */
export const loadRecorder = async () => isNative ? import('./phoneRecorder') : import('./browserRecorder')

/** Resolves once the recording has started. Rejects if it cannot start or the microphone is busy. If the permission is refused, the error's message is the answer of `askPermission`. */
export async function record(options: RecordOptions): Promise<ActiveRecording> {
  return startRecording(options, async () => {
    const permission = await askPermission('microphone')
    if (permission !== 'granted')
      throw new Error(permission)
  })
}

/** Takes control of a recording that started `elapsedSeconds` ago, before the app was restarted. Undefined if the phone is not recording. */
export async function resumeRecording(elapsedSeconds: number, options: RecordOptions): Promise<ActiveRecording | undefined> {
  return await (await loadRecorder()).isRunning() ? startRecording(options, async () => {}, elapsedSeconds) : undefined
}

async function startRecording(
  { maxSeconds, inBackground, done, failed = () => {}, ...options }: RecordOptions,
  ensurePermission: () => Promise<void>,
  elapsedSeconds?: number,
): Promise<ActiveRecording> {
  const releaseMicrophone = takeMicrophone()
  const running = elapsedSeconds !== undefined
  let ticker: ReturnType<typeof setInterval>
  let isOver = false
  let activeRecording: ActiveRecording | undefined
  let stopWatching: Stop = () => {}

  /** True only for the first call: a recording ends once. */
  const end = () => {
    if (isOver)
      return false
    isOver = true
    clearInterval(ticker)
    stopWatching()
    Object.assign(state, { running: false, paused: false })
    releaseMicrophone()
    return true
  }
  const cancel = () => {
    if (end())
      activeRecording?.cancel()
  }
  if (!inBackground)
    stopWatching = beforeJump(({ kind }) => kind !== 'navigate' && cancel())

  // `performance.now()` only counts forward, even if the phone's clock is changed meanwhile.
  let startedAt = 0
  let pausedAt = 0
  const getElapsedMs = () => (pausedAt || performance.now()) - startedAt
  const setPaused = (now: boolean) => {
    if (isOver || now === state.paused)
      return
    state.paused = now
    startedAt += now ? 0 : performance.now() - pausedAt
    pausedAt = now ? performance.now() : 0
  }
  try {
    pausePlayback()
    await ensurePermission()
    const { startRecorder } = await loadRecorder()
    activeRecording = await startRecorder({
      finished: (file, ms = getElapsedMs()) => {
        if (end())
          Promise.resolve(file as LocalFile).then(file => done({ file, ms: Math.round(ms) }), failed)
      },
      failed: reason => end() && failed(reason),
      paused: setPaused,
    }, options, running)
    startedAt = performance.now() - (elapsedSeconds ?? 0) * 1000
  }
  catch (error) {
    end()
    throw error
  }
  if (isOver) {
    activeRecording.cancel()
    throw new Error('given up')
  }

  let stopping = false
  const stop = () => {
    if (!isOver && !stopping)
      activeRecording!.stop()
    stopping = true
  }
  Object.assign(state, { running: true, seconds: Math.floor(elapsedSeconds ?? 0) })
  ticker = setInterval(() => {
    state.seconds = Math.floor(getElapsedMs() / 1000)
    if (state.seconds >= maxSeconds)
      stop()
  }, 200)
  return { stop, cancel }
}
