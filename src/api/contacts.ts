import type { Picture } from './account'
import { service } from './endpoint'
import { services } from './services'

export interface Colleague {
  id: string
  name: string
  phone?: string
  avatar?: Picture
  gender?: number
  /** Their chat account; without one they cannot be written to. */
  imAccId?: string
}

export interface DepartmentNode { id: string, type: 'org', org?: { name: string }, subNodes?: StaffNode[] }
/** `id` is that of the person. */
export interface PersonNode { id: string, type: 'user', user: Colleague }
export type StaffNode = DepartmentNode | PersonNode

const { get } = service(services.SAAS)

/** The company, with everybody in it. */
export const getStaffTree = get<{ principal: 1 }, DepartmentNode>('/contacts/org/staff-tree')
export const getUserInfo = get<{ userId: string }, Colleague & { department?: { id: string, name: string } }>('/contacts/user/info')
/** By name or phone. */
export const searchUser = get<{ key: string }, { users?: Colleague[] }>('/contacts/search')
