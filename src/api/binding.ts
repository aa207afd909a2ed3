import type { Picture } from './account'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

/** A visit as the lists of the recordings service give it. */
export interface VisitRow {
  visit: { id: string, visitTime: string, majorSaleUser?: { name: string, avatar?: Picture } }
  customer: { name: string, phone: string, gender: number, customerAvatar?: Picture }
}

/** A visit as the previews before an analysis show it. */
export interface VisitCard {
  visitId: string
  name: string
  phone: string
  /** The viewer looks after this visit: the phone shows, and the visit opens. */
  hasManageUser: boolean
  visitTime: string
  visitSpecial: number
  /** 1 for the first visit. */
  visitCount: number
  customerAvatar?: Picture
  gender: number
  /** The consultant's. */
  userAvatar?: Picture
}

export interface AvailableModel { id: string, modelName: string, modelCategory: number }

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
  audioId: string
}

const { get, post } = service(services.DEFAULT)

export const visitApi = get<VisitQuery, PageOf<VisitRow>>('/visit/simple-list-visit')
export const visitDetailInfo = post<string[], { customerInfoVO: VisitCard, analyzeModels: { modelId: string }[] }[]>('/visit/detail/info')
/** The visits that recordings are bound to already. */
export const audioBindGroupApi = post<string[], { audioInfo: { id: string }, customerInfoVOList: VisitCard[] }[]>('/app/audio/visit/bind/list')
/** With models the visits are analysed anew. `rebind`: the recording was bound before. */
export const bindVisitApi = post<{ visitIds: string[], audioId: string, modelIds?: string[], rebind: boolean }, null>('/audio/bind-visit')
export const modelAvailableList = get<undefined, AvailableModel[]>('/model/available:list')
