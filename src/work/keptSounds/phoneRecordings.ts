import type { KeptSound } from './soundStore'
import { createSoundStore } from './soundStore'

/** A recording made with the phone. It belongs to the project in which it was started. */
export interface PhoneRecording extends KeptSound {
  userName: string
  estateId?: string
  tenantId?: string
}

export const phoneRecordings = createSoundStore<PhoneRecording>('PHONE_RECORDINGS')
