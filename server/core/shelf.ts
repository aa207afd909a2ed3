/** A map that keeps only its newest entries. It is for data that clients can add without a login, which must not fill the memory. */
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
