const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** For a record that is sent whole: what was changed here since `before`, on top of what others have saved by `now`. */
export function mergeFields<T extends object>(before: T, own: T, now: T): T {
  const changed = Object.entries(own).filter(([field, value]) => !isSame(value, before[field as keyof T]))
  return { ...now, ...Object.fromEntries(changed) }
}

/** The same for a list of names or ids. If only one of the two has moved entries, their order counts; if both have, the order on this phone. */
export function mergeLists<T extends string | number>(before: T[], own: T[], now: T[]): T[] {
  const isGone = (entry: T) => before.includes(entry) && !(own.includes(entry) && now.includes(entry))
  const isMoved = !isSame(own.filter(entry => before.includes(entry)), before.filter(entry => own.includes(entry)))
  const inOrder = isMoved ? [...own, ...now] : [...now, ...own]
  return [...new Set(inOrder)].filter(entry => !isGone(entry))
}

/** The same for a list of records with keys. The user's changes to the fields, to the order and to the records in the list are kept. */
export function mergeRecords<T extends object>(keyOf: (record: T) => string, before: T[], own: T[], now: T[]): T[] {
  const byKey = (records: T[]) => new Map(records.map(record => [keyOf(record), record]))
  const [known, mine, theirs] = [byKey(before), byKey(own), byKey(now)]
  return mergeLists([...known.keys()], [...mine.keys()], [...theirs.keys()]).map((key) => {
    const former = known.get(key)
    return former ? mergeFields(former, mine.get(key)!, theirs.get(key)!) : mine.get(key) ?? theirs.get(key)!
  })
}
