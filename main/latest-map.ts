/**
 * A map that may be fed for months: of more than `most` entries, one is forgotten that was set long ago, before half of the
 * others at least.
 */
export class LatestMap<K, V> extends Map<K, V> {
  readonly #most: number

  constructor(most = 10_000) {
    super()
    this.#most = most
  }

  override set(key: K, value: V): this {
    // To renew an entry's place costs more than to set it, and matters to a map that fills.
    if (this.size > this.#most / 2) this.delete(key)
    super.set(key, value)
    if (this.size > this.#most) this.delete(this.keys().next().value!)
    return this
  }
}
