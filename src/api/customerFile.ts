import type { Picture } from './account'
import type { Consultant } from './visit'
import { service } from './endpoint'
import { services } from './services'

/** Who received a customer; the first of a list did so mainly. */
export interface Receiver { saleName: string, saleAvatar?: Picture }

/** What the models found in a customer's recordings, under one heading. */
export interface FoundItem {
  dimensionName: string
  /** See `modelType`. */
  modelCategory: number
  speechInfos?: { speechName: string, count: number }[]
}

export interface FileVisit {
  id: string
  /** The visit order's number in an outside system. */
  thirdId?: string
  visitSpecial?: boolean
  visitTime: string
  /** It has recordings, which last this many milliseconds. */
  bindAudios?: boolean
  audiosDuration?: number
  saleInfos?: Receiver[]
}

/** A customer as the recordings service knows them, summed up. */
export interface CustomerFile {
  customerInfo: {
    name: string
    phone: string
    gender?: number
    customerAvatar?: Picture
    /** The consultant's. */
    saleAvatar?: Picture
    /** See `cusStatusEnum`. */
    cusStatus?: number
    /** A letter, as the model judges it. */
    intentLevelAi?: string
    /** See `dealStateEnum`. */
    hasDeal?: number
  }
  ownerConsultant?: Pick<Consultant, 'name'>
  saleInfos?: Receiver[]
  communicationDimensions?: FoundItem[]
  labels?: FoundItem[]
  visitInfos?: FileVisit[]
}

export const customerInfo = service(services.DEFAULT).get<{ id: string }, CustomerFile>('/app/customer/detail')
