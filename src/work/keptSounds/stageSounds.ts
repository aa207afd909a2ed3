import type { KeptSound } from './soundStore'
import { belongsToUser, createSoundStore } from './soundStore'

export interface Stage {
  /** The customer, in the customer book. */
  tavoId: string
  /** The visit that the meeting is about. */
  visitId: string
  stage: number
}

/** The recording of one stage of a meeting. */
export type StageSound = KeptSound & Stage

export const stageSounds = createSoundStore<StageSound>('MEETING_SOUNDS')

export const isSameStage = (a: Stage, b: Stage) => a.tavoId === b.tavoId && a.visitId === b.visitId && a.stage === b.stage
/** The finished recording of a stage, if it still has to be sent. */
export const findSound = (stage: Stage) => stageSounds.all().find(sound => sound.file && belongsToUser(sound) && isSameStage(sound, stage))
