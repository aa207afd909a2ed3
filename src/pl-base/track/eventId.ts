import { get, remove, set } from '@/kit/storage'

const KEY = '_PL_TRACK_PAGE_VIEW'

const hex = (value: number) => value.toString(16)

/** 32 digits; those at "y" are 8 to b. */
export function uuid() {
  return 'xxxxxxxx-xxxx-yxyx-xyxy-xxxxxxxxxxxx'
    .replace(/[xy]/g, place => hex(place === 'x' ? Math.floor(Math.random() * 16) : 8 + Math.floor(Math.random() * 4)))
    .replaceAll('-', '')
}

/** The page view on show; its heartbeat will name it. */
export function setUuid(): string {
  const id = uuid()
  set(KEY, id)
  return id
}

/** Names a page view once; after that, or without one, a new id. */
export function getUuid(): string {
  const id = get<string>(KEY) ?? uuid()
  remove(KEY)
  return id
}
