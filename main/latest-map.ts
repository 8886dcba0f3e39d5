/** A map that may be fed for months: of more than `most` entries, the one is forgotten that was set longest ago. */
export class LatestMap<K, V> extends Map<K, V> {
  readonly #most: number

  constructor(most = 10_000) {
    super()
    this.#most = most
  }

  override set(key: K, value: V): this {
    this.delete(key)
    super.set(key, value)
    if (this.size > this.#most) this.delete(this.keys().next().value!)
    return this
  }
}
