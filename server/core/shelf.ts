/** A map that keeps only its newest entries, so that clients can't fill the memory. */
export class Shelf<Key, Value> extends Map<Key, Value> {
  constructor(private readonly places: number) {
    super()
  }

  override set(key: Key, value: Value): this {
    super.set(key, value)
    if (this.size > this.places)
      this.delete(this.keys().next().value!)
    return this
  }
}
