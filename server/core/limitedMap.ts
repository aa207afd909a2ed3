/** A map that keeps only its newest entries, so that clients can't fill the memory. */
export class LimitedMap<Key, Value> extends Map<Key, Value> {
  constructor(private readonly maxEntries: number) {
    super()
  }

  override set(key: Key, value: Value): this {
    super.set(key, value)
    if (this.size > this.maxEntries)
      this.delete(this.keys().next().value!)
    return this
  }
}
