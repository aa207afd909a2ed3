import { getToken, getWorkplaceKey } from '@/pl-base/utils/storage'

let login = ''
let entries = new Map<string, unknown>()

/** What a page showed last. The page shows it at once while it loads the newest data. Each user and project has its own cache, until the user signs out. Without a name, nothing is kept. */
export function getPageCache<T>(name = '') {
  if (login !== getToken()) {
    login = getToken()
    entries = new Map()
  }
  // An answer may arrive after the user has signed out. It is saved in the old map, which the next user does not see.
  const userCache = entries
  const key = name && `${getWorkplaceKey()}_${name}`
  return { data: userCache.get(key) as T | undefined, save: (data: T) => void (key && userCache.set(key, data)) }
}
