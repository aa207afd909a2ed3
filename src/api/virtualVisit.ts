import type { PageOf } from './page'
import type { WaitingRecording } from './visitManager'
import { service } from './endpoint'
import { services } from './services'

const { post, whole: { get, put } } = service(services.DEFAULT)

/** Whether the project has badges whose recordings come through their maker's relay. */
export const isMinglue = get<undefined, boolean>('/app/virtually/visit/has/minglue')
/** Whether its visits come from an outside system. */
export const hasApiExport = get<undefined, boolean>('/app/virtually/visit/has/api/export')

export const receiveList = post<{ page: number, size: number, status: number }, PageOf<WaitingRecording>>('/app/virtually/visit/record')
export const ignoreReceive = put<{ id: string }, null>('/app/virtually/visit/ignore-audio?id={id}')
export const ignoreAllReceive = put<undefined, null>('/app/virtually/visit/ignore-audio-all')
