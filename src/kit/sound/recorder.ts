import type { Stop } from '../events'
import type { LocalFile } from '../files'
import { reactive, readonly } from 'vue'
import { isNative } from '../native'
import { beforeJump } from '../pages'
import { askPermission } from '../permissions'
import { takeMicrophone } from './microphone'
import { hush } from './player'

/** `ms` is how long sound was taken, without the time that a phone call took away. */
export interface Recorded<File = LocalFile> { file: File, ms: number }

/** A recording that is stored: `keptRecording` reads it by this name. It is not read at once, because that takes a while for a long one, and the app may end meanwhile. */
export type KeptFile = Pick<LocalFile, 'name'>

/** A recording under way. Only who began it holds this. */
export interface Take { stop: () => void, cancel: () => void }

/** One of the first two is called at the end, also when the system ends the recording. A phone that measured the length says so. */
export interface TakeEnd {
  finished: (file: LocalFile | Promise<LocalFile | KeptFile>, ms?: number) => void
  failed: (reason: unknown) => void
  /** A phone call takes the microphone away, and gives it back. */
  paused: (now: boolean) => void
}
export interface TakeOptions {
  /** What an Android phone shows meanwhile. */
  notice?: string
  /** The file gets this name, with an ending, and outlives the app's end until it is removed: see `keptRecording`. */
  keepAs?: string
}
/** `running`: the phone records already, since before the app was started anew. */
export type StartTake = (end: TakeEnd, options: TakeOptions, running?: boolean) => Promise<Take>

/** Called once, unless the recording is cancelled or fails. */
type Done<File> = (recorded: Recorded<File>) => void

export type RecordOptions = TakeOptions & {
  /** Seconds after which it ends by itself. */
  max: number
  /** Goes on when its page closes and the phone is locked. */
  keep?: true
  /** Called in place of `done` when a recording that had begun is lost. */
  failed?: (reason: unknown) => void
} & ({ keepAs?: undefined, done: Done<LocalFile> } | { keepAs: string, done: Done<KeptFile> })

/** `paused`: under way, yet no sound is taken. */
const state = reactive({ running: false, paused: false, seconds: 0 })
export const recording = readonly(state)

/** Speech needs no more, and an hour of it passes a slow line in five minutes. */
export const QUALITY = { bitRate: 32000, sampleRate: 16000 }

/** The code that records on this phone or in this browser. If it is fetched ahead, the user can record without a network, too. */
export const takes = async () => isNative ? import('./phoneTake') : import('./browserTake')

/** Resolves once sound is taken; rejects with what `askPermission` says when that is refused, and when it fails or the microphone is busy. */
export async function record(options: RecordOptions): Promise<Take> {
  return begin(options, async () => {
    const permission = await askPermission('microphone')
    if (permission !== 'granted')
      throw new Error(permission)
  })
}

/** Takes over what the phone has recorded for `since` seconds while the app was started anew; undefined when it records nothing. */
export async function resumeRecording(since: number, options: RecordOptions): Promise<Take | undefined> {
  return await (await takes()).isRunning() ? begin(options, async () => {}, since) : undefined
}

async function begin(
  { max, keep, done, failed = () => {}, ...options }: RecordOptions,
  agree: () => Promise<void>,
  since?: number,
): Promise<Take> {
  const handBack = takeMicrophone()
  const running = since !== undefined
  let ticker: ReturnType<typeof setInterval>
  let over = false
  let take: Take | undefined
  let stopWatching: Stop = () => {}

  /** True only for the first call: a recording ends once. */
  const end = () => {
    if (over)
      return false
    over = true
    clearInterval(ticker)
    stopWatching()
    Object.assign(state, { running: false, paused: false })
    handBack()
    return true
  }
  const cancel = () => {
    if (end())
      take?.cancel()
  }
  if (!keep)
    stopWatching = beforeJump(({ kind }) => kind !== 'navigate' && cancel())

  // `performance.now()` only counts forward, also when the clock of the phone is set meanwhile.
  let begun = 0
  let pausedAt = 0
  const passed = () => (pausedAt || performance.now()) - begun
  const pause = (now: boolean) => {
    if (over || now === state.paused)
      return
    state.paused = now
    begun += now ? 0 : performance.now() - pausedAt
    pausedAt = now ? performance.now() : 0
  }
  try {
    hush()
    await agree()
    const { startTake } = await takes()
    take = await startTake({
      finished: (file, ms = passed()) => {
        if (end())
          Promise.resolve(file as LocalFile).then(file => done({ file, ms: Math.round(ms) }), failed)
      },
      failed: reason => end() && failed(reason),
      paused: pause,
    }, options, running)
    begun = performance.now() - (since ?? 0) * 1000
  }
  catch (error) {
    end()
    throw error
  }
  if (over) {
    take.cancel()
    throw new Error('given up')
  }

  let stopping = false
  const stop = () => {
    if (!over && !stopping)
      take!.stop()
    stopping = true
  }
  Object.assign(state, { running: true, seconds: Math.floor(since ?? 0) })
  ticker = setInterval(() => {
    state.seconds = Math.floor(passed() / 1000)
    if (state.seconds >= max)
      stop()
  }, 200)
  return { stop, cancel }
}
