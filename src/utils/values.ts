import { getDataType } from './types'

/** Narrower than `getDataType`: dates, symbols, files and the like have no name. */
export function type(value: unknown): string | undefined {
  const kind = getDataType(value)
  return ['unknown', 'symbol', 'file'].includes(kind) ? undefined : kind
}

const is = (kind: string) => (value: unknown) => type(value) === kind
export const isObject = is('object')
export const isArray = is('array')
export const isFunction = is('function')
export const isBoolean = is('boolean')
export const isNull = is('null')
export const isString = is('string')
export const isUndefined = is('undefined')
export const isValue = (value: unknown) => value !== null && value !== undefined

/** Servers leave out records that they know nothing of: rows are drawn with empty ones. */
export function withParts<Row extends object>(rows: Row[] | null | undefined, ...parts: (keyof Row)[]): Row[] {
  const empty = Object.fromEntries(parts.map(part => [part, {}]))
  return (rows ?? []).map(row => ({ ...empty, ...row }))
}

// ── Clones ──────────────────────────────────────────────────────────────────

const sameKind = (value: object) => Object.create(Object.getPrototypeOf(value)) as object
const emptyLike = (value: object) => Array.isArray(value) ? [] : sameKind(value)

export const shallowClone = <T extends object>(value: T) => Object.assign(emptyLike(value), value) as T

/** Shared and circular references stay so in the copy; functions are shared. */
export function deepClone<T>(value: T, made = new Map<object, object>()): T {
  if (typeof value !== 'object' || value === null)
    return value
  if (value instanceof Date)
    return new Date(value) as T
  if (value instanceof RegExp)
    return new RegExp(value) as T
  const known = made.get(value)
  if (known)
    return known as T
  const copy = emptyLike(value)
  made.set(value, copy)
  for (const key of Reflect.ownKeys(value)) {
    const property = Object.getOwnPropertyDescriptor(value, key)!
    Object.defineProperty(copy, key, 'value' in property ? { ...property, value: deepClone(property.value, made) } : property)
  }
  return copy as T
}

// ── Pace ────────────────────────────────────────────────────────────────────

export const sleep = (ms = 0) => new Promise<void>(resolve => setTimeout(resolve, ms))

/** At most one run in `wait` ms; the last call of a burst runs when its time has come. */
export function throttle<Args extends unknown[]>(fn: (...args: Args) => void, wait: number, { leading = true, trailing = true } = {}) {
  let lastRun = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest: Args

  function run(at: number) {
    timer = undefined
    lastRun = at
    fn(...latest)
  }

  return (...args: Args): void => {
    const now = Date.now()
    if (!lastRun && !leading)
      lastRun = now
    latest = args
    const left = wait - (now - lastRun)
    if (left <= 0 || left > wait) {
      clearTimeout(timer)
      run(now)
    }
    else if (!timer && trailing) {
      timer = setTimeout(() => run(leading ? Date.now() : 0), left)
    }
  }
}

/** Runs once a burst of calls has ended; with `immediate` its first call runs and the others are dropped. */
export function debounce<Args extends unknown[]>(fn: (...args: Args) => void, wait: number, immediate = false) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...args: Args): void => {
    const first = timer === undefined
    clearTimeout(timer)
    timer = setTimeout(() => {
      timer = undefined
      if (!immediate)
        fn(...args)
    }, wait)
    if (immediate && first)
      fn(...args)
  }
}
