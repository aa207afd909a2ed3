import { service } from './endpoint'
import { services } from './services'

export interface Picture { id?: string, url: string }

export interface UserRecord {
  id: string
  name: string
  phone: string
  avatar?: Picture
  gender?: number
  workYears?: string
}

export interface Role { roleCode: string | null, roleName: string, isOperator?: boolean }
export interface RoleInfo { tenantRole?: Role, estateRole?: Role }

export interface Tenant {
  id: string
  name: string
  showName?: string
  logo?: Picture
  /** 0: disabled. */
  status: number
  /** 0: the user is disabled in this tenant. */
  userStatus: number
}

/** What the chat client signs in with. */
export interface ChatCredentials { appKey: string, accId: string, token: string }

export interface LoginInfo {
  userinfo: UserRecord
  tenant: Tenant | null
  tenantList: Pick<Tenant, 'id' | 'name' | 'showName' | 'logo'>[]
  role?: Role
  roles: Role[]
  permissions: string[]
  im: ChatCredentials
}

/** A project, in which consultants receive visitors. */
export interface Estate {
  id: string
  tenantId: string
  name: string
  showName: string
  logo?: Picture
  /** 0: disabled. */
  status: number
}

/** The answer to a request for an SMS code. Its token is sent back with the code that the user typed. */
export interface CodeTicket { token: string }

const { post, whole } = service('')

export const getSmsCode = whole.post<{ username: string }, CodeTicket>('/auth/verificationCode', { token: false })
export const verificationCode = post<{ username: string, token: string, code: string }, string>('/login/verification-code', { token: false, login: true })
export const login = post<{ username: string, password: string }, string>('/login', { token: false, login: true })
export const tokenValidate = whole.post<{ token: string }, { validate: boolean }>('/validate', { token: false, toast: 'none' })
export const resetSmsCode = whole.post<{ phone: string }, CodeTicket>('/auth/password/reset:prepare', { token: false })
export const resetConfirm = post<{ token: string, code: string, password: string }, null>('/auth/password/reset:confirm2', { token: false })
export const switchTenant = whole.post<{ tenantId: string }, Pick<Tenant, 'id' | 'name'> | null>('/session/switch-tenant', { anywhere: true })
export const logout = whole.post<undefined, null>('/logout', { loading: true, anywhere: true })
export const loginModifyPrepare = whole.post<{ phone: string }, CodeTicket>('/auth/phone/modify:prepare')
export const loginModifyValidate = post<{ token: string, code: string }, null>('/auth/phone/modify:validate')
export const loginModifyPrepareNew = whole.post<{ phone: string, token: string }, null>('/auth/phone/modify:prepare-new')
export const loginModifyConfirm = post<{ phone: string, token: string, code: string }, null>('/auth/phone/modify:confirm')
export const getMe = service('').get<undefined, UserRecord>('/me')
export const logoutResetSmsCode = whole.post<{ phone: string }, CodeTicket>('/auth/pre-deregister')
export const logoutDeregister = post<{ token: string, code: string }, null>('/auth/deregister')

const saas = service(services.SAAS)

/** The app calls this when it starts. After 10 seconds without an answer, it tells the user so, instead of letting them wait. */
export const userInfo = saas.whole.get<undefined, LoginInfo>('/v2/user/info', { timeout: 10000, anywhere: true })
export const updateName = saas.put<{ name: string }, UserRecord>('/v2/user/edit:name')
export const updateWorkYear = saas.put<{ workYears: string }, UserRecord>('/v2/user/edit:workYear')
export const updateAvatar = saas.put<{ avatar: string }, UserRecord>('/v2/user/edit:avatar')
export const updateCusAvatar = service(services.DEFAULT).get<{ avatar: string, visitId: string }, null>('/app/visit/file/upload')
