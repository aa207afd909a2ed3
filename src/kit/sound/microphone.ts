import type { Stop } from '../events'

export const BUSY = 'the microphone is busy'

let taken = false

/** Reserves the microphone, because the recorder and the speech recogniser cannot use it together. Gives the function that frees it. */
export function takeMicrophone(): Stop {
  if (taken)
    throw new Error(BUSY)
  taken = true
  return () => void (taken = false)
}
