import type { Stop } from '../events'

let taken = false

/** The recorder and the recogniser take turns; gives the function that hands it back. */
export function takeMicrophone(): Stop {
  if (taken)
    throw new Error('the microphone is busy')
  taken = true
  return () => void (taken = false)
}
