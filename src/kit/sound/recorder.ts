import type { LocalFile } from '../files'
import { reactive, readonly } from 'vue'
import { isNative } from '../native'
import { beforeJump } from '../pages'
import { askPermission } from '../permissions'
import { takeMicrophone } from './microphone'
import { hush } from './player'

export interface Recorded { file: LocalFile, ms: number }

/** A recording under way. `finished` is called when it ends, also when the system ends it. */
export interface Take { stop: () => void, cancel: () => void }
export type StartTake = (finished: (file: LocalFile | Promise<LocalFile>) => void, notice?: string) => Promise<Take>

export interface RecordOptions {
  /** Seconds after which it ends by itself. */
  max: number
  /** Goes on when its page closes and the phone is locked. */
  keep?: true
  /** What an Android phone shows meanwhile. */
  notice?: string
  /** Called once, unless the recording is cancelled. */
  done: (recorded: Recorded) => void
}

const state = reactive({ running: false, seconds: 0 })
export const recording = readonly(state)

const noTake = (): Take => ({ stop: () => {}, cancel: () => {} })
let take = noTake()
let kept = false

/** Resolves once sound is taken; rejects when that is refused, fails or the microphone is busy. */
export async function record({ max, keep, notice, done }: RecordOptions): Promise<void> {
  const handBack = takeMicrophone()
  let begun = 0
  let ticker: ReturnType<typeof setInterval>

  const end = () => {
    clearInterval(ticker)
    take = noTake()
    state.running = false
    handBack()
  }
  // Whoever lets go before the user has agreed to be recorded wants no recording.
  let givenUp = false
  take = { stop: () => givenUp = true, cancel: () => givenUp = true }
  kept = Boolean(keep)
  try {
    hush()
    if (await askPermission('microphone') !== 'granted')
      throw new Error('refused')
    const { startTake } = await (isNative ? import('./phoneTake') : import('./browserTake'))
    const started = await startTake(async (file) => {
      const ms = Date.now() - begun
      end()
      done({ file: await file, ms })
    }, notice)
    begun = Date.now()
    take = {
      stop: started.stop,
      cancel: () => {
        end()
        started.cancel()
      },
    }
  }
  catch (error) {
    end()
    throw error
  }
  if (givenUp) {
    cancelRecording()
    throw new Error('given up')
  }
  Object.assign(state, { running: true, seconds: 0 })
  ticker = setInterval(() => {
    state.seconds = Math.floor((Date.now() - begun) / 1000)
    if (state.seconds >= max)
      stopRecording()
  }, 200)
}

export function stopRecording(): void {
  take.stop()
  take.stop = () => {}
}
export const cancelRecording = () => take.cancel()

beforeJump(({ kind }) => kind !== 'navigate' && !kept && cancelRecording())
