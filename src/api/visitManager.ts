import type { BadgeModel } from './device'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

/** The badge that the user wears. */
export interface WornBadge extends BadgeModel {
  /** Phones find the badge by this name over Bluetooth. */
  sn: string
}

/** 1 receiving, 2 free, 3 starting, 4 ending, 5 could not start, 6 could not end. */
export type ServiceStatus = 1 | 2 | 3 | 4 | 5 | 6
export interface RunningVisit { id: string, serviceStatus: ServiceStatus, startVisitTime?: string }

/** A recording that waits to be matched with a visit order. */
export interface WaitingRecording {
  id: string
  audioName: string
  /** In ms; 0 until it has arrived. */
  duration: number
  /** 1 still on the badge, 2 on its way. */
  syncAudio?: number
  /** The recording that can be listened to already; "0" for none. */
  mateAudioId: string
}

/** `model` tells how the badge is reached: 1 by the server, 2 over Bluetooth. */
interface Reach { model: number }

const { post, whole } = service(services.DEFAULT)
/** The calling code explains a failure by its `code`, so there is no toast. */
const silent = { toast: 'none', timeout: 27000 } as const

/** A failure of these three needs no toast, because the app soon asks again. */
export const deviceProvide = whole.get<undefined, WornBadge | null>('/app/visit/manager/device/provide', silent)
export const managerWifiStatus = whole.get<undefined, { onlineStatus: number, electricity: number } | null>('/app/visit/manager/wifi-status', silent)
export const visitAudioRunning = whole.get<undefined, RunningVisit | null>('/app/visit/manager/visit-audio-running', silent)

/** "AI-WIFI-10000": a reception runs already; "AI-WIFI-10001": none runs; "AI-WIFI-10006": the badge is not the user's to control. */
export const startVisitAudio = whole.get<Reach, null>('/app/visit/manager/start-visit-audio', silent)
export const stopVisitAudio = whole.get<Reach, null>('/app/visit/manager/stop-visit-audio', silent)
/** `type` 1: it could not start, 2: it could not end. */
export const fetchAudioFailApi = whole.get<{ virtuallyId: string, type: number }, null>('/app/visit/manager/audio/fail/{virtuallyId}/{type}', { pathValuesOnce: true })

/** Ask the support staff to contact the user. */
export const msgNoConnote = whole.get<undefined, null>('/app/visit/manager/msg-no-connote')
export const msgOpenBluetoothError = whole.get<undefined, null>('/app/visit/manager/msg-open-bluetooth-error')
export const msgCloseBluetoothError = whole.get<undefined, null>('/app/visit/manager/msg-close-bluetooth-error')

export const fetchVisitAudioPageApi = post<{ page: number, size: number }, PageOf<WaitingRecording>>('/app/visit/manager/visit-audio-page')
export const fetchIgnoreAudioApi = whole.put<{ id: string }, null>('/app/visit/manager/ignore-audio?id={id}')
export const fetchIgnoreAudioAllApi = whole.put<undefined, null>('/app/visit/manager/ignore-audio-all')
