import { service } from './endpoint'
import { services } from './services'

/** Where a camera saw the customer; times are date texts. */
export interface CameraPoint {
  startTime: string
  endTime: string
  /** A stored video, and the second at which the point begins in it. */
  videoUrl?: string
  videoPlayTime?: number
  /** Without a stored video, the camera's recorder is asked for one. */
  faceFieldId?: string
  cameraIp?: string
  nvrIp?: string
  username?: string
  password?: string
}

export interface VisitArea { region?: string, startTime: string, endTime: string, locations?: CameraPoint[] }

export interface CameraTrace extends CameraPoint { location?: string, filePath?: string }

export interface VisitVideo {
  /** From newer cameras, which know points instead of areas. */
  consultantTraceTaskResultRespList?: CameraTrace[]
  videoTimeAxisList?: VisitArea[]
}

interface StreamAsked extends Pick<CameraPoint, 'password' | 'username' | 'cameraIp' | 'nvrIp'> {
  playModelEnum: 'ZLM'
  playStreamEnum: 'HISTORY'
  streamTypeEnum: 'MAIN'
  streamActionEnum: 'PLAY'
  speed: number
  startTime: string
  endTime: string
  fieldId?: string
}

const { whole } = service(services.DEFAULT)

/** Whether the sales offices have cameras. */
export const heavenlEye = whole.get<undefined, boolean>('/audio/has/open/heavenl/eye')
export const detailVideoApi = whole.get<{ id: string }, VisitVideo>('/audio/video/{id}', { pathValuesOnce: true })
/** `code` "3120500": the recorder is offline. */
export const fetchStreamAddressApi = service(services.MEDIA).whole.get<StreamAsked, { code?: string, streamAddress?: string }>('/stream/v1/stream-address:get', { toast: 'none' })
/** Tells the server that the user has stopped watching. */
export const postStreamInterruptApi = service(services.MEDIA).post<{ streamAddress: string }, null>('/stream/v1/stream-address:interrupt')
