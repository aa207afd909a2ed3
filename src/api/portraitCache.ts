import { service } from './endpoint'
import { services } from './services'

const { get, post } = service(services.CUSTOMER)

/** Stores which customers a portrait shows. The portrait page reads this by the returned key. */
export const setCommonCache = post<{ tenantId?: string, estateId?: string, currentUserId?: string, cacheStr: string }, { key: string }>('/out/cache')
export const getCommonCache = get<{ key: string }, { cacheStr: string }>('/out/get-cache/{key}', { token: false })
