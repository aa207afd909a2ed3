import type { Picture } from './account'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

/** A visit in the lists of the recordings service. */
export interface VisitRow {
  visit: { id: string, visitTime: string, majorSaleUser?: { name: string, avatar?: Picture } }
  customer: { name: string, phone: string, gender: number, customerAvatar?: Picture }
}

interface VisitQuery {
  page: number
  size: number
  key: string
  /** "true", "false", or all. */
  hasAudio: string
  visitTimeStart: string
  visitTimeEnd: string
  excludeIds: string
  visitSpecial: number
  sort: string
  /** Visits with this recording are listed whatever their day and kind. Otherwise the user could not remove the recording from them. */
  audioId: string
}

const { get, post } = service(services.DEFAULT)

export const visitApi = get<VisitQuery, PageOf<VisitRow>>('/visit/simple-list-visit')
/** With `modelIds`, the visits are analysed again. `rebind`: the recording was bound before. */
export const bindVisitApi = post<{ visitIds: string[], audioId: string, modelIds?: string[], rebind: boolean }, null>('/audio/bind-visit')
