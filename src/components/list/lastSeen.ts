import { workplace } from '@/pl-base/utils/storage'

const seen = new Map<string, unknown>()

/** What a home page showed last: it stands there at once while it is read anew. Each user and project has its own; without a name nothing is kept. */
export function lastSeen<T>(name = '') {
  const key = name && `${workplace()}_${name}`
  return { data: seen.get(key) as T | undefined, keep: (data: T) => void (key && seen.set(key, data)) }
}
