/** Finds items by a key without searching the whole list. Items may only be added to the list: when it has grown, the index is built anew. */
export function lookup<Item>(list: Item[], keysOf: (item: Item) => (string | undefined)[]): (key: string) => readonly Item[] {
  const found = new Map<string, Item[]>()
  let size = 0

  function read(): void {
    found.clear()
    size = list.length
    for (const item of list) {
      for (const key of keysOf(item)) {
        if (key !== undefined)
          found.set(key, [...found.get(key) ?? [], item])
      }
    }
  }

  return (key) => {
    if (size !== list.length)
      read()
    return found.get(key) ?? []
  }
}
