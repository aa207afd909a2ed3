import type { PageOf } from './page'
import type { RecordingSummary } from './recordingList'
import { service } from './endpoint'
import { services } from './services'

/** Other systems know our customers by ids of their own; `trace` names the system. */
export const fetchBIdToTavoIdApi = service(services.CUSTOMER).whole.get<{ bId: string, trace: string }, string>('/customer/b-id/to/tavo-id')
export const customerAudios = service(services.DEFAULT).whole.get<{ thirdCustomerId: string, trace: string }, { audioIds: string[] }>('/customer/audios')

/** The recordings to which other systems have links. */
export const getList = service(services.DEFAULT).get<{ page: number, size: number }, PageOf<RecordingSummary>>('/openApi/page')
