import { service } from './endpoint'
import { services } from './services'

/** A card of the analytics home. */
export interface CardInfo {
  /** Which card of the catalogue. */
  cardInfoId: string
  /** This card on this board. */
  templateCardId?: string
  type: string
  name: string
  /** False: not open yet. */
  hasUse: boolean
  /** Its settings as JSON text. */
  config: string
  rank: number
}

export interface CardGroup { groupId: string, name: string, rank: number, cardInfoList: CardInfo[] }

/** A method is a board of cards in groups; the one in use fills the analytics home. */
export interface Method { templateId: string, templateName: string, hasUse: boolean, updateTime: string }
export interface Template extends Method {
  /** The badge of a method that came from the catalogue. */
  picture: string
  cardGroupVOList: CardGroup[]
}

export interface Methodology {
  templateId: string
  picture: string
  title: string
  labels: string
  authorName: string
  authorInfo: string
  /** The description, one long picture. */
  content: string
  wechatCusService: string
}

const { get, post } = service(services.LUMEN)

export const getMethodsApi = get<undefined, Method[]>('/card/template/list')
export const cardTemplate = get<{ templateId: string }, Template>('/card/template/{templateId}')
/** Without an id it makes a new one. */
export const saveTemplateDetailApi = post<Partial<Pick<Template, 'templateId' | 'hasUse'>> & Pick<Template, 'templateName' | 'cardGroupVOList'>, null>('/card/template/save')
export const setTemplateUseApi = post<{ templateId: string, hasUse: 0 | 1 }, null>('/card/has/use', { toast: 'none' })
export const getCardDefaultApi = get<undefined, CardInfo[]>('/card/info/list')
export const cardInfoSave = post<{ templateCardId: string, config: string, type: string }, null>('/card/info/save')
export const cardInfoRemove = get<{ templateCardId: string }, null>('/card/info/remove/{templateCardId}')
export const feedbackApi = post<{ content: string }, null>('/card/feedback')
/** Asks the maker's staff to get in touch about the cards. */
export const lumenFeedback = post<undefined, null>('/card/lumen/feedback')
export const getMethodDetailApi = get<undefined, Methodology>('/card/methodology')
export const setTemplateApi = get<{ templateId: string }, null>('/card/sync/sys/template/{templateId}', { toast: 'none' })
export const getShareUrlApi = get<undefined, string>('/card/wechat/url')
