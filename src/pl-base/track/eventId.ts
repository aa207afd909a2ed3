const hex = (value: number) => value.toString(16)

/** 32 hexadecimal digits. Those at "y" are from 8 to b. */
export function uuid() {
  return 'xxxxxxxx-xxxx-yxyx-xyxy-xxxxxxxxxxxx'
    .replace(/[xy]/g, place => hex(place === 'x' ? Math.floor(Math.random() * 16) : 8 + Math.floor(Math.random() * 4)))
    .replaceAll('-', '')
}

/** Not stored: a sign-out would delete it, and another window or the next start of the app would end this view. */
let viewId: string | undefined

/** Makes an id for the page view that has begun. The heartbeat at its end sends the same id. */
export const setUuid = () => viewId = uuid()

/** The id of the last page view. It is returned only once. After that, each call returns a new id. */
export function getUuid(): string {
  const id = viewId ?? uuid()
  viewId = undefined
  return id
}
