import { get, remove, set } from '@/kit/storage'

/** A change that got no answer: the server may have the user in another project than the app has. Outlives the app's end. */
const DOUBT = '_FTR_PL_PLACE_IN_DOUBT'

export const inDoubt = () => get<boolean>(DOUBT) === true
export const doubt = () => set(DOUBT, true)

let moving: { over: Promise<void>, end: () => void } | undefined

/** From here on the server may have the user elsewhere. Every way out of a change leads to `arrive`. */
export function setOut(): void {
  if (moving)
    return
  let end = () => {}
  const over = new Promise<void>(resolve => end = resolve)
  moving = { over, end }
}

/** The change is over. Unless both are `known` to have the user in the same place, the next request sees to it. */
export function arrive(known = true): void {
  if (known)
    remove(DOUBT)
  else
    doubt()
  moving?.end()
  moving = undefined
}

export async function atRest(): Promise<void> {
  if (!moving)
    return
  await moving.over
  await atRest()
}

let follow = async () => true
/** Says how the server is brought to where the app has the user. */
export const followBy = (way: typeof follow) => void (follow = way)
let following: Promise<boolean> | undefined

async function askAgain(): Promise<boolean> {
  try {
    return await follow()
  }
  catch {
    arrive(false)
    return false
  }
  finally {
    following = undefined
  }
}

async function settled(): Promise<boolean> {
  await atRest()
  return !inDoubt() || (following ??= askAgain())
}

/** What belongs to a project waits for this, else it could land in another one. False: the server did not follow. */
export const agree = (): true | Promise<boolean> => (!moving && !inDoubt()) || settled()
