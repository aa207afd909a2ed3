import type { Stop } from '../events'
import type { LocalFile } from '../files'
import { reactive, readonly } from 'vue'
import { isNative } from '../native'
import { beforeJump } from '../pages'
import { askPermission } from '../permissions'
import { takeMicrophone } from './microphone'
import { pausePlayback } from './player'

/** `ms` is how long sound was taken, without the time that a phone call took away. */
export interface Recorded<File = LocalFile> { file: File, ms: number }

/** A recording that is stored: `readSavedRecording` reads it by this name. It is not read at once, because that takes a while for a long one, and the app may end meanwhile. */
export type SavedFile = Pick<LocalFile, 'name'>

/** A recording under way. Only who began it holds this. */
export interface ActiveRecording { stop: () => void, cancel: () => void }

/** One of the first two is called at the end, also when the system ends the recording. A phone that measured the length says so. */
export interface RecorderListeners {
  finished: (file: LocalFile | Promise<LocalFile | SavedFile>, ms?: number) => void
  failed: (reason: unknown) => void
  /** A phone call takes the microphone away, and gives it back. */
  paused: (now: boolean) => void
}
export interface RecorderOptions {
  /** What an Android phone shows meanwhile. */
  notice?: string
  /** The file gets this name, with an ending, and outlives the app's end until it is removed: see `readSavedRecording`. */
  saveAs?: string
}
/** `running`: the phone records already, since before the app was started anew. */
export type StartRecorder = (listeners: RecorderListeners, options: RecorderOptions, running?: boolean) => Promise<ActiveRecording>

/** Called once, unless the recording is cancelled or fails. */
type Done<File> = (recorded: Recorded<File>) => void

export type RecordOptions = RecorderOptions & {
  maxSeconds: number
  /** Goes on when its page closes and the phone is locked. */
  inBackground?: true
  /** Called in place of `done` when a recording that had begun is lost. */
  failed?: (reason: unknown) => void
} & ({ saveAs?: undefined, done: Done<LocalFile> } | { saveAs: string, done: Done<SavedFile> })

/** `paused`: under way, yet no sound is taken. */
const state = reactive({ running: false, paused: false, seconds: 0 })
export const recording = readonly(state)

/** Speech needs no more, and an hour of it is uploaded in five minutes on a slow connection. */
export const QUALITY = { bitRate: 32000, sampleRate: 16000 }

/** The code that records on this phone or in this browser. If it is fetched ahead, the user can record without a network, too. */
export const loadRecorder = async () => isNative ? import('./phoneRecorder') : import('./browserRecorder')

/** Resolves once sound is taken; rejects with what `askPermission` says when that is refused, and when it fails or the microphone is busy. */
export async function record(options: RecordOptions): Promise<ActiveRecording> {
  return startRecording(options, async () => {
    const permission = await askPermission('microphone')
    if (permission !== 'granted')
      throw new Error(permission)
  })
}

/** Takes over what the phone has recorded for `elapsedSeconds` while the app was started anew; undefined when it records nothing. */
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

  // `performance.now()` only counts forward, also when the clock of the phone is set meanwhile.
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
