import type { Menu } from '../menus/menuTable'
import type { ChatCredentials, Estate, LoginInfo, RoleInfo, UserRecord } from '@/api/account'
import { clear, get, openStorage, remove, set } from '@/kit/storage'

// Everything here is also offered to the outside, as `ftr.store`: some of it has no caller in the app.

const prefix = '_FTR_PL_'

/** Keys that begin with this are never cleared. */
export const persistPrefix = '_PERSIST_VALUE_NOT_CLEAR_'

export const storageKey = {
  token: `${prefix}TOKEN`,
  accountInfo: `${prefix}ACCOUNT_INFO`,
  userInfo: `${prefix}USER_INFO`,
  estateInfo: `${prefix}SELECT_ESTATE_INFO`,
  roleInfo: `${prefix}SELECT_ESTATE_ROLE_INFO`,
  allMenu: `${prefix}ALL_MENU`,
  menuIds: `${prefix}MENU_IDS`,
  otherMenuIds: `${prefix}OTHER_MENU`,
  macId: `${persistPrefix}MAC_ID`,
  imUserInfo: `${prefix}IM_USER_INFO`,
  imLoginedData: `${prefix}IM_LOGINED_DATA`,
  openEye: `${prefix}OPEN_EYE`,
  authConfig: `${prefix}AUTH_CONFIG`,
} as const

const MORE_COUNT = 'moreCount'

const customerKeys = ['TEMPORARY_GROUP', 'GUIDE', 'DETAIL_MENUS5', 'SELECT_GUIDE', 'CUSTOMER_DETAIL_GUIDE', 'PORTRAIT_GUIDE', 'TEMP_GROUP_GUIDE', 'TEMP_GROUP_TOP_GUIDE', 'AI_LIST_GUIDE', 'SELECT_POP_GUIDE']
export const NotClearKeys = [MORE_COUNT, ...customerKeys.map(key => `_AI_CUSTOMER_${key}`)]

/** Login info and remembered accounts hold tokens and the chat signature. */
export function openAppStorage() {
  return openStorage({
    secret: [storageKey.token, storageKey.userInfo, storageKey.imLoginedData, MORE_COUNT],
    // Some of these keys are stored once for each user and project, and then begin with `getWorkplaceKey()`.
    survivesClear: key => NotClearKeys.some(name => key.endsWith(name)) || key.startsWith(persistPrefix),
    // The filter of customers and the period of the figures. The next page that opens in the same window uses them.
    perWindow: ['_AI_CUSTOMER_TEMPORARY_GROUP', 'lumen'],
  })
}

// ── Clearing ────────────────────────────────────────────────────────────────

/** After a sign-out. */
export const clearStorage = () => clear([storageKey.accountInfo])
/** Before another remembered account is entered: the login info stays, the token does not. */
export const proclear = () => clear([storageKey.userInfo, storageKey.accountInfo])
/** After a login: the token just stored stays, the earlier login info does not. */
export const proclearAll = () => clear([storageKey.token, storageKey.accountInfo])

// ── Sign-in ─────────────────────────────────────────────────────────────────

export const getToken = () => get<string>(storageKey.token) ?? ''
export const setToken = (token = '') => set(storageKey.token, token)
export const getAccountSync = () => get<string>(storageKey.accountInfo) ?? ''
export const setAccountSync = (account = '') => set(storageKey.accountInfo, account)

export type StoredLogin = Partial<LoginInfo> & { currentRoleInfo: RoleInfo, currentEstateInfo: Partial<Estate> }

export function getLoginInfoSync(): StoredLogin {
  return { ...get<LoginInfo>(storageKey.userInfo), currentRoleInfo: getRoleInfoSync(), currentEstateInfo: getEstateInfoSync() }
}

export function setLoginInfoSync(info: LoginInfo): void {
  setMoreCountSync({ ...info.userinfo, token: getToken() })
  set(storageKey.userInfo, info)
}

export function getUserInfoSync() {
  const { userinfo, tenant } = getLoginInfoSync()
  return { ...userinfo, tenant: tenant ?? {} } as Partial<UserRecord> & { tenant: Partial<LoginInfo['tenant'] & object> }
}

export function setUserInfoSync(userinfo: UserRecord): void {
  setLoginInfoSync({ ...get<LoginInfo>(storageKey.userInfo)!, userinfo })
}

export const getAuthConfigSync = () => getLoginInfoSync().permissions ?? []
export const getImInfo = (): Partial<ChatCredentials> => getLoginInfoSync().im ?? {}

// ── Project, role, menus ────────────────────────────────────────────────────

export const getEstateInfoSync = () => get<Estate>(storageKey.estateInfo) ?? {} as Partial<Estate>
export const setEstateInfoSync = (estate: Partial<Estate> = {}) => set(storageKey.estateInfo, estate)
export const getRoleInfoSync = () => get<RoleInfo>(storageKey.roleInfo) ?? {}
export const setRoleInfoSync = (role: RoleInfo = {}) => set(storageKey.roleInfo, role)

export const getAllMenu = () => get<Menu[]>(storageKey.allMenu) ?? []
export const setAllMenu = (menus: Menu[] = []) => set(storageKey.allMenu, menus)
export const getSelfMenuIds = () => get<string[]>(storageKey.menuIds) ?? []
export const setSelfMenuIds = (ids: string[] = []) => set(storageKey.menuIds, ids)
export const getOtherMenuIds = () => get<string[]>(storageKey.otherMenuIds) ?? []
export const setOtherMenuIds = (ids: string[] = []) => set(storageKey.otherMenuIds, ids)
export const clearAllMenu = () => [storageKey.allMenu, storageKey.menuIds, storageKey.otherMenuIds].forEach(remove)

// ── Remembered accounts ─────────────────────────────────────────────────────

export type RememberedAccount = UserRecord & { token: string }

export const getMoreCountSync = () => get<RememberedAccount[]>(MORE_COUNT) ?? []

/** Newest first, one for each phone number, at most four. */
export function setMoreCountSync(account: RememberedAccount): void {
  set(MORE_COUNT, [account, ...getMoreCountSync().filter(({ phone }) => phone !== account.phone)].slice(0, 4))
}

/** Forgets the token of a remembered account. The account stays in the list, so that the user can sign in to it again. */
export function dropSavedLogin(token: string): void {
  const kept = getMoreCountSync().map(account => account.token === token ? { ...account, token: '' } : account)
  set(MORE_COUNT, kept)
}
export const setDelMoreCountSync = (index: number) => set(MORE_COUNT, getMoreCountSync().filter((_, at) => at !== index))

// ── This installation ───────────────────────────────────────────────────────

export const getMacId = () => get<string>(storageKey.macId) ?? ''
export const setMacId = (id = '') => set(storageKey.macId, id)
export const getOpenEye = () => get<boolean>(storageKey.openEye) ?? false
export const setOpenEye = (open = false) => set(storageKey.openEye, open)

// ── Data of one user in one project ─────────────────────────────────────────

/** A key for data that belong to this user in this project. */
export function getWorkplaceKey(): string {
  const { phone, tenant } = getUserInfoSync()
  return [phone, tenant.id, getEstateInfoSync().id].join('_')
}

/** A key for texts that this user has written in this project. It does not contain the phone number: users get new numbers, and a colleague may get the old one. */
export const getWriterKey = () => [getUserInfoSync().id, getEstateInfoSync().id].join('_')
