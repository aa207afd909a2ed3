import { get, remove, set } from '@/kit/storage'

const KEY = '_PL_TRACK_PAGE_VIEW'

const hex = (value: number) => value.toString(16)

/** 32 hexadecimal digits. Those at "y" are from 8 to b. */
export function uuid() {
  return 'xxxxxxxx-xxxx-yxyx-xyxy-xxxxxxxxxxxx'
    .replace(/[xy]/g, place => hex(place === 'x' ? Math.floor(Math.random() * 16) : 8 + Math.floor(Math.random() * 4)))
    .replaceAll('-', '')
}

/** Makes and stores an id for the page view that has begun. The heartbeat at its end sends the same id. */
export function setUuid(): string {
  const id = uuid()
  set(KEY, id)
  return id
}

/** The stored id of the last page view. It is returned only once. After that, each call returns a new id. */
export function getUuid(): string {
  const id = get<string>(KEY) ?? uuid()
  remove(KEY)
  return id
}
