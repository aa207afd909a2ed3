import type { Picture } from './account'
import type { Consultant } from './visit'
import { service } from './endpoint'
import { services } from './services'

/** A consultant who received a customer. The first one in a list is the main one. */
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
  /** Whether it has recordings, and their length in milliseconds. */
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
