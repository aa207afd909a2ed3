import { isNative } from '../native'
import { takeMicrophone } from './microphone'
import { hush } from './player'

export interface Hearing {
  /** The stretch being spoken, as understood so far. */
  partial: (text: string) => void
  /** A stretch that will not change any more. */
  final: (text: string) => void
  /** Always comes, even with nothing heard. */
  end: () => void
}

/** Listens over pauses until told to stop. */
export type Recogniser = (hearing: Hearing) => Promise<{ stop: () => void }>

let script: Recogniser | undefined
/** From now on these lines are heard, one at a time, in place of the microphone. */
export function hearScript(lines: string[]): void {
  script = async hearing => (await import('./scriptedRecogniser')).recognise(lines, hearing)
}

const own: Recogniser = async hearing => (await (isNative ? import('./phoneRecogniser') : import('./browserRecogniser'))).recognise(hearing)

let stop = () => {}
export const stopListening = () => stop()

export async function listen({ partial, final, end }: Hearing): Promise<void> {
  let handBack = () => {}
  let over = false
  const finish = () => {
    if (over)
      return
    over = true
    handBack()
    end()
  }
  try {
    handBack = takeMicrophone()
    stop = finish
    hush()
    const started = await (script ?? own)({ partial, final, end: finish })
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
