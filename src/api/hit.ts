import { service } from './endpoint'
import { services } from './services'

/** A passage of a recording in which a talk point was found. Times are ms from its start. */
export interface Hit {
  hitId: string
  speechId: string
  speechName?: string
  modelId: string
  beginTime: number
  endTime: number
  text: string
  /** Preferred over `text`. */
  textContext?: string
  /** The words that were found. */
  matches: string[]
  /** 1 like, -1 dislike, 0 none. */
  feedback: number
  /** 1 valid, 0 invalid, -1 not yet judged. */
  checkStatus?: number
}

export interface HitRecording { fileId: { audioId: string, url: string }, hitItemList: Hit[] }

/** By their ids, or by recordings and talk points in step. */
type Wanted = { hitIdList: string[] } | { fileIdList: string[], speechIdList: string[] }

const { post, put } = service(services.DEFAULT)

export const speechDetail = post<Wanted, HitRecording[]>('/audio/nlp/speech:hitList')
export const nlpMark = post<{ hitId: string, modelId: string, feedback: number, illustrate: string }, null>('/audio/nlp-mark')
/** `id` is the hit's. */
export const analysisCheck = put<{ id: string, checkStatus: number, modelId?: string }, null>('/analysis/check')
