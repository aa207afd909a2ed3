import type { KeptSound } from './soundStore'
import { createSoundStore } from './soundStore'

/** A talk recorded with the phone, for the project in which it began. */
export interface PhoneRecording extends KeptSound {
  userName: string
  estateId?: string
  tenantId?: string
}

export const phoneRecordings = createSoundStore<PhoneRecording>('PHONE_RECORDINGS')
