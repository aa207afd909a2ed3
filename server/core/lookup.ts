/** Finds items by a key without searching the whole list. Items may only be added to the list: when the list has grown, the index is rebuilt. */
export function lookup<Item>(list: Item[], keysOf: (item: Item) => (string | undefined)[]): (key: string) => readonly Item[] {
  const itemsByKey = new Map<string, Item[]>()
  let size = 0

  function rebuildIndex(): void {
    itemsByKey.clear()
    size = list.length
    for (const item of list) {
      for (const key of keysOf(item)) {
        if (key !== undefined)
          itemsByKey.set(key, [...itemsByKey.get(key) ?? [], item])
      }
    }
  }

  return (key) => {
    if (size !== list.length)
      rebuildIndex()
    return itemsByKey.get(key) ?? []
  }
}
