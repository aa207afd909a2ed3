import { getToken, getWorkplaceKey } from '@/pl-base/utils/storage'

let login = ''
let entries = new Map<string, unknown>()

/** What a home page showed last: it stands there at once while it is read anew. Each user and project has its own, until the user signs out; without a name nothing is kept. */
export function getPageCache<T>(name = '') {
  if (login !== getToken()) {
    login = getToken()
    entries = new Map()
  }
  // An answer may arrive after the user has signed out. It goes to the old map, which the next user does not see.
  const userCache = entries
  const key = name && `${getWorkplaceKey()}_${name}`
  return { data: userCache.get(key) as T | undefined, save: (data: T) => void (key && userCache.set(key, data)) }
}
