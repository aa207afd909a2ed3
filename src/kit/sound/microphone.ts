import type { Stop } from '../events'

export const BUSY = 'the microphone is busy'

let taken = false

/** The recorder and the recogniser take turns; gives the function that hands it back. */
export function takeMicrophone(): Stop {
  if (taken)
    throw new Error(BUSY)
  taken = true
  return () => void (taken = false)
}
