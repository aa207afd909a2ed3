import type { KeptSound } from '../keptSounds/soundShelf'
import { soundShelf } from '../keptSounds/soundShelf'

/** A talk recorded with the phone, for the project in which it began. */
export interface Conversation extends KeptSound {
  userName: string
  estateId?: string
  tenantId?: string
}

export const conversations = soundShelf<Conversation>('PHONE_RECORDINGS')
