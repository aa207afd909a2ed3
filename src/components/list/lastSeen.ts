import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'

/** What a home page showed last: it stands there at once while it is read anew. Each user and project has its own. */
const seen = new Map<string, unknown>()
const keyOf = (name: string) => [name, getUserInfoSync().id, getEstateInfoSync().id].join()

export const lastSeen = <T>(name = '') => name ? seen.get(keyOf(name)) as T | undefined : undefined
export const keepSeen = (name = '', data: unknown) => void (name && seen.set(keyOf(name), data))
