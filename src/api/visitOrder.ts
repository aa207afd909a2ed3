import type { Picture } from './account'
import type { Consultant } from './visit'
import { service } from './endpoint'
import { services } from './services'

/** A customer who may have the phone number that the user typed. */
export interface KnownCustomer {
  id: string
  name: string
  phone: string
  avatar?: string
  gender?: number
  createTime: string
  /** `userId` is the consultant who owns the customer. `user` is the same one, or, for the user's own customer, the consultant who receives them that day. */
  userId?: string
  user?: Consultant & { avatar?: Picture }
  /** A visit on the same day, and who received it. */
  sameDayLastVisitId?: string
  sameDayLastVisitUserIds?: string[]
}

export interface PhoneGiven {
  isFullPhone: boolean
  /** The digits at both ends; a masked `phone` has "*" between them. */
  phonePrefix: string
  phoneSuffix: string
  phone: string
  internationalAreaCode: string
  visitTime: string
  /** 1 for the first visit … 5 for the fifth and later. */
  visitCount: number
}

/** `matchType` 0: no customer has this number, 1: this customer has it, 2: one of these may have it. */
export interface PhoneMatch { matchType: number, preciseCustomer?: KnownCustomer | null, suspectedCustomers?: KnownCustomer[] | null }

/** The result of the first step, from which the second step makes the visit order. */
export interface NextStep extends PhoneGiven {
  userId: string
  /** Absent for a new customer. */
  customerId?: string
  /** The id of the user who creates the order, and takes part as an assistant. */
  minorSaleUsersId?: string
  /** The existing customer whom the user has recognised as the same person. */
  mergeItem?: KnownCustomer
  /** The customers that the first step found. */
  match: PhoneMatch
}

export interface NewVisit extends Partial<Pick<NextStep, 'phone' | 'visitTime' | 'visitCount' | 'internationalAreaCode' | 'customerId' | 'minorSaleUsersId'>> {
  name: string
  gender?: number
  userId: string
  minorUserIds: string[]
}

const { post, whole } = service(services.DEFAULT)

export const fetchVisitAddNext = post<PhoneGiven, PhoneMatch>('/app/visit/add-next')
/** Returns the new visit's id. */
export const fetchAddVisitApi = post<NewVisit, string>('/app/visit')
/** Whether the project's visits come from an outside system. */
export const hasApiExport = whole.get<undefined, boolean>('/app/virtually/visit/has/api/export')
