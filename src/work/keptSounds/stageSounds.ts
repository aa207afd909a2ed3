import type { KeptSound } from './soundShelf'
import { isOwn, soundShelf } from './soundShelf'

export interface Stage {
  /** The customer, in the customer book. */
  tavoId: string
  /** The visit that the meeting is about. */
  visitId: string
  stage: number
}

/** What was recorded of one stage of a meeting. */
export type StageSound = KeptSound & Stage

export const stageSounds = soundShelf<StageSound>('MEETING_SOUNDS')

export const isSame = (a: Stage, b: Stage) => a.tavoId === b.tavoId && a.visitId === b.visitId && a.stage === b.stage
/** The finished recording of a stage, if it still has to be sent. */
export const soundOf = (stage: Stage) => stageSounds.all().find(sound => sound.file && isOwn(sound) && isSame(sound, stage))
