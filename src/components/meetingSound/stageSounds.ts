import { get, set } from '@/kit/storage'
import { getToken, getUserInfoSync, persistPrefix } from '@/pl-base/utils/storage'

/** What was recorded of one stage of a meeting. It belongs to who led the meeting, until the server has it. */
export interface StageSound {
  id: string
  userId: string
  /** The customer, in the customer book. */
  tavoId: string
  /** The visit that they speak about. */
  visitId: string
  stage: number
  startTime: number
  /** The kept file and its length; a running one has neither yet. */
  file?: string
  seconds?: number
  /** Once it is uploaded. */
  fileId?: string
}

const KEY = `${persistPrefix}MEETING_SOUNDS`

/** They outlive the app's end and every sign-out. */
export const stageSounds = () => get<StageSound[]>(KEY) ?? []

export const forgetSound = ({ id }: StageSound) => set(KEY, stageSounds().filter(other => other.id !== id))

export function rememberSound(sound: StageSound): StageSound {
  set(KEY, [...stageSounds().filter(({ id }) => id !== sound.id), sound])
  return sound
}

export const isOwn = ({ userId }: StageSound) => Boolean(getToken()) && getUserInfoSync().id === userId

export type Stage = Pick<StageSound, 'tavoId' | 'visitId' | 'stage'>
export const isSame = (a: Stage, b: Stage) => a.tavoId === b.tavoId && a.visitId === b.visitId && a.stage === b.stage
/** What waits to be sent. */
export const soundOf = (stage: Stage) => stageSounds().find(sound => sound.file && isOwn(sound) && isSame(sound, stage))
