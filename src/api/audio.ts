import type { Picture } from './account'
import { service } from './endpoint'
import { services } from './services'

/** What one speaker says in one go; times are milliseconds from the start of the recording. */
export interface Sentence {
  beginTime: number
  endTime: number
  /** -1: the consultant. The other numbers tell the customers apart. */
  role?: number
  text: string
  /** Shown in place of `text`. */
  textContext?: string
  /** How many remarks it has. */
  commentaryNum?: number
  /** Where in the sales office it was said, according to the cameras. */
  region?: string
}

export interface RecordingDetail {
  id: string
  audioName: string
  /** 0 waiting, 1 transcribing, 2 transcribed, 3 analysing, 4 analysed, 5 transcription failed, 6 analysis failed. */
  status: number
  /** 0: does not count as a reception; `invalidReason` says why. */
  hasValid: number
  invalidReason?: string
  duration: number
  startTime?: string
  endTime?: string
  fileUrl: Picture
  /** Who wore the badge. */
  userName: string
  userHeadUrl?: Picture
  /** The consultants of the visits that it is bound to. */
  userList?: { userId: string }[]
  transcriptList: Sentence[]
}

/** A stretch of a recording in which a talk point of a model was found. */
export interface Hit {
  hitId: string
  speechId: string
  speechName: string
  modelId: string
  beginTime: number
  endTime: number
  text: string
  /** The text of the stretch with the words around it. */
  textContext?: string
  /** The words that were found. */
  matches: string[]
  /** 1 like, -1 dislike, 0 none yet. */
  feedback: number
  /** 1 valid risk control, 0 invalid, -1 not judged yet. */
  checkStatus: number
}

/** Some files have no `audioId`: the outer one is used then. */
export interface RecordingHits { audioId: string, fileId?: Picture & { audioId?: string }, hitItemList?: Hit[] }

const { get, post, whole } = service(services.DEFAULT)

export const detailApi = get<{ id: string }, RecordingDetail>('/audio/detail/{id}', { pathValuesOnce: true })
export const speechDetail = post<{ hitIdList?: string[], fileIdList?: string[], audioIds?: string[], estateId?: string, speechIdList?: string[] }, RecordingHits[]>('/audio/nlp/speech:hitList')
export const nlpMark = whole.post<{ hitId: string, modelId: string, feedback: number, illustrate: string }, null>('/audio/nlp-mark')
export const analysisCheck = whole.put<{ id: string, modelId: string, checkStatus: number }, null>('/analysis/check')
/** A recording made with the phone, once its file is stored; `duration` in ms, `recordTime` without leading zeros: "2027-1-4 9:5:30". */
export const appUploadApi = whole.post<{ recordTime: string, duration: number, fileUrl: string, fileId: string, uploadId: string, previewUrl: string, estateId?: string, tenantId?: string }, null>('/audio/app/upload', { toast: 'none' })
