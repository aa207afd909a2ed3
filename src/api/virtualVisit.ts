import type { Picture } from './account'
import type { PageOf } from './page'
import type { WaitingRecording } from './visitManager'
import { service } from './endpoint'
import { services } from './services'

/** A reception that begins without a visit order: the server tells the badge to record. */
export interface ReceptionRecord extends WaitingRecording {
  startVisitTime: string
  endVisitTime?: string
  /** The id of the visit order that belongs to it; "0" until there is one. */
  mateVisitId: string
  customerInfo?: { name: string, phone: string, gender: number, customerAvatar?: Picture }
  mateAudioIds: string[]
  /** The badge that records it. */
  sn?: string
}

export type DeviceStatus = 'unbind' | 'no_support' | 'no_interconnection' | 'device_type' | 'open_audio'

interface Pin { path: string, params: string }

const { get, post, whole } = service(services.DEFAULT)
/** The app asks every few seconds. The calling code shows a failure once, so there is no toast for each. */
const silent = { toast: 'none' } as const

/** Whether the project has badges whose recordings come through their maker's relay. */
export const isMinglue = whole.get<undefined, boolean>('/app/virtually/visit/has/minglue')

export const deviceStatus = get<undefined, { type: DeviceStatus }>('/app/virtually/visit/status', silent)
/** Without an `id` if no reception is running. */
export const runningReceive = get<undefined, Partial<ReceptionRecord> | null>('/app/virtually/visit/running', silent)
export const lastReceive = get<undefined, ReceptionRecord | null>('/app/virtually/visit/last', silent)
/** The days in this period on which the user received customers. */
export const getDateBetween = get<{ startTime: string, endTime: string }, string[]>('/app/virtually/visit/date-between', silent)
export const manualStartReceive = whole.get<undefined, null>('/app/virtually/visit/start-virtually-visit')
export const finishReceive = whole.put<{ id: string }, null>('/app/virtually/visit/close-virtually-visit?id={id}', { pathValuesOnce: true })
export const updateReceiveTime = whole.post<{ id: string, endTime: string }, null>('/app/virtually/visit/change-time')

/** `status` 0: receptions whose recordings wait for a visit order; without it, all that have ended. No timestamp, since ad blockers stop "/visit/record?" as a tracker. */
export const receiveList = post<{ page: number, size: number, status?: number }, PageOf<ReceptionRecord>>('/app/virtually/visit/record', { disCache: false })
export const ignoreReceive = whole.put<{ id: string }, null>('/app/virtually/visit/ignore-audio?id={id}', { pathValuesOnce: true })
export const ignoreAllReceive = whole.put<undefined, null>('/app/virtually/visit/ignore-audio-all')

/** The entrance to a page at the top of the customer book. */
export const getVisiteTop = whole.post<Pin, { id: string, ifHidden: boolean } | null>('/app/virtually/visit/app-page-config/if-top')
export const visiteTop = whole.post<Pin & { type: 'PAGE', name: string, icon: string }, null>('/app/virtually/visit/top')
export const cancelVisiteTop = whole.get<{ appTopUpId: string }, null>('/app/virtually/visit/app-page-config/cancel')
