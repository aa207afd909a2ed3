import type { KeptSound } from './soundShelf'
import { soundShelf } from './soundShelf'

/** A talk recorded with the phone, for the project in which it began. */
export interface PhoneRecording extends KeptSound {
  userName: string
  estateId?: string
  tenantId?: string
}

export const phoneRecordings = soundShelf<PhoneRecording>('PHONE_RECORDINGS')
