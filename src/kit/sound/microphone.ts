import type { Stop } from '../events'

export const BUSY = 'the microphone is busy'

let isTaken = false

/** Reserves the microphone, because the recorder and the speech recogniser cannot use it together. Returns a function that frees it. */
export function takeMicrophone(): Stop {
  if (isTaken)
    throw new Error(BUSY)
  isTaken = true
  return () => void (isTaken = false)
}
