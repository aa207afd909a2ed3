import { msFormMin } from '@/utils/duration'

/** A part of a recording that is being shared. Times are milliseconds from the start of the recording. */
export interface VoiceInfo {
  audioId?: string
  beginTime?: number
  endTime?: number
  duration?: number
  /** Whose reception was recorded, and when. */
  majorName?: string
  startTime?: string
  /** The share, once it has been saved. */
  caseShareRecordId?: string
}

export const lengthText = ({ duration = 0 }: VoiceInfo) => msFormMin(duration / 1000)
