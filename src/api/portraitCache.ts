import { service } from './endpoint'
import { services } from './services'

const { get, post } = service(services.CUSTOMER)

/** Hands a choice of customers to their portrait, which reads it by the key. */
export const setCommonCache = post<{ tenantId?: string, estateId?: string, currentUserId?: string, cacheStr: string }, { key: string }>('/out/cache')
export const getCommonCache = get<{ key: string }, { cacheStr: string }>('/out/get-cache/{key}', { token: false })
