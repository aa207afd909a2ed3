import { isNative } from '../native'
import { takeMicrophone } from './microphone'
import { pausePlayback } from './player'

export interface SpeechListener {
  /** Called with the current phrase, as understood so far. */
  partial: (text: string) => void
  /** Called with a phrase that will not change any more. */
  final: (text: string) => void
  /** Always called at the end, even if nothing was understood. */
  end: () => void
}

/** Listens until `stop` is called, also over pauses in the speech. */
export type Recogniser = (listener: SpeechListener) => Promise<{ stop: () => void }>

let simulatedRecogniser: Recogniser | undefined
/** From now on, each dictation returns one of these lines instead of using the microphone. */
export function simulateSpeech(lines: string[]): void {
  simulatedRecogniser = async listener => (await import('./scriptedRecogniser')).recognise(lines, listener)
}

const deviceRecogniser: Recogniser = async listener => (await (isNative ? import('./phoneRecogniser') : import('./browserRecogniser'))).recognise(listener)

let stop = () => {}
export const stopListening = () => stop()

export async function listen({ partial, final, end }: SpeechListener): Promise<void> {
  let releaseMicrophone = () => {}
  let over = false
  const finish = () => {
    if (over)
      return
    over = true
    releaseMicrophone()
    end()
  }
  try {
    releaseMicrophone = takeMicrophone()
    stop = finish
    pausePlayback()
    const started = await (simulatedRecogniser ?? deviceRecogniser)({ partial, final, end: finish })
    if (over)
      started.stop()
    else
      stop = started.stop
  }
  catch (error) {
    console.warn('speech', error)
    finish()
  }
}
