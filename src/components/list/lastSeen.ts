import { getToken, workplace } from '@/pl-base/utils/storage'

let login = ''
let seen = new Map<string, unknown>()

/** What a home page showed last: it stands there at once while it is read anew. Each user and project has its own, until the user signs out; without a name nothing is kept. */
export function lastSeen<T>(name = '') {
  if (login !== getToken()) {
    login = getToken()
    seen = new Map()
  }
  // An answer may arrive after the user has signed out. It goes to the old map, which the next user does not see.
  const own = seen
  const key = name && `${workplace()}_${name}`
  return { data: own.get(key) as T | undefined, keep: (data: T) => void (key && own.set(key, data)) }
}
