import { service } from './endpoint'
import { services } from './services'

/** A card of the analytics home. */
export interface CardInfo {
  /** The id of the card in the catalogue. */
  cardInfoId: string
  /** The id of the card on this board. */
  templateCardId?: string
  type: string
  name: string
  /** False: the card is announced, but not available yet. */
  hasUse: boolean
  /** Its settings as JSON text. */
  config: string
  rank: number
}

export interface CardGroup { groupId: string, name: string, rank: number, cardInfoList: CardInfo[] }

/** A method is a board of cards in groups. The analytics home shows the method in use. */
export interface Method { templateId: string, templateName: string, hasUse: boolean, updateTime: string }
export interface Template extends Method {
  /** The icon of a ready-made method; empty if the user has made the method. */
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
/** Without `templateId`, a new method is created. */
export const saveTemplateDetailApi = post<Partial<Pick<Template, 'templateId' | 'hasUse'>> & Pick<Template, 'templateName' | 'cardGroupVOList'>, null>('/card/template/save')
export const setTemplateUseApi = post<{ templateId: string, hasUse: 0 | 1 }, null>('/card/has/use', { toast: 'none' })
export const getCardDefaultApi = get<undefined, CardInfo[]>('/card/info/list')
export const cardInfoSave = post<{ templateCardId: string, config: string, type: string }, null>('/card/info/save')
export const cardInfoRemove = get<{ templateCardId: string }, null>('/card/info/remove/{templateCardId}')
export const feedbackApi = post<{ content: string }, null>('/card/feedback')
/** Asks the maker's staff to contact the user about the cards. */
export const lumenFeedback = post<undefined, null>('/card/lumen/feedback')
export const getMethodDetailApi = get<undefined, Methodology>('/card/methodology')
export const setTemplateApi = get<{ templateId: string }, null>('/card/sync/sys/template/{templateId}', { toast: 'none' })
export const getShareUrlApi = get<undefined, string>('/card/wechat/url')
