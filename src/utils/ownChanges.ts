const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** For a record that is sent as a whole: applies the changes made here since `base` to `remote`, which others may have saved meanwhile. */
export function mergeFields<T extends object>(base: T, local: T, remote: T): T {
  const changed = Object.entries(local).filter(([field, value]) => !isSame(value, base[field as keyof T]))
  return { ...remote, ...Object.fromEntries(changed) }
}

/** The same for a list of names or ids. If only one of the two users has moved entries, that user's order is used. If both have, the order on this phone is used. */
export function mergeLists<T extends string | number>(base: T[], local: T[], remote: T[]): T[] {
  const isGone = (entry: T) => base.includes(entry) && !(local.includes(entry) && remote.includes(entry))
  const isMoved = !isSame(local.filter(entry => base.includes(entry)), base.filter(entry => local.includes(entry)))
  const inOrder = isMoved ? [...local, ...remote] : [...remote, ...local]
  return [...new Set(inOrder)].filter(entry => !isGone(entry))
}

/** The same for a list of records with keys. The user's changes to the fields, to the order and to the records in the list are kept. */
export function mergeRecords<T extends object>(keyOf: (record: T) => string, base: T[], local: T[], remote: T[]): T[] {
  const byKey = (records: T[]) => new Map(records.map(record => [keyOf(record), record]))
  const [baseRecords, localRecords, remoteRecords] = [byKey(base), byKey(local), byKey(remote)]
  return mergeLists([...baseRecords.keys()], [...localRecords.keys()], [...remoteRecords.keys()]).map((key) => {
    const former = baseRecords.get(key)
    return former ? mergeFields(former, localRecords.get(key)!, remoteRecords.get(key)!) : localRecords.get(key) ?? remoteRecords.get(key)!
  })
}
