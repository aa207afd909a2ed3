const sameKind = (value: object) => Object.create(Object.getPrototypeOf(value)) as object
const emptyLike = (value: object) => Array.isArray(value) ? [] : sameKind(value)

export const shallowClone = <T extends object>(value: T) => Object.assign(emptyLike(value), value) as T

/** Objects that occur several times, also circular ones, are copied once. Functions are not copied. */
export function deepClone<T>(value: T, made = new Map<object, object>()): T {
  if (typeof value !== 'object' || value === null)
    return value
  if (value instanceof Date)
    return new Date(value) as T
  if (value instanceof RegExp)
    return new RegExp(value) as T
  const madeCopy = made.get(value)
  if (madeCopy)
    return madeCopy as T
  const copy = emptyLike(value)
  made.set(value, copy)
  for (const key of Reflect.ownKeys(value)) {
    const property = Object.getOwnPropertyDescriptor(value, key)!
    Object.defineProperty(copy, key, 'value' in property ? { ...property, value: deepClone(property.value, made) } : property)
  }
  return copy as T
}
