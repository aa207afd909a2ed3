/** Keeps the newest, as many as it has places: what strangers may add to must not fill the memory. */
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
