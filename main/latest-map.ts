/** A map that may be fed for months: beyond `most` entries it forgets some of those that were set longest ago. */
export class LatestMap<K, V> extends Map<K, V> {
  readonly #most: number
  /**
   * What was set again since the map was almost full. It moves behind the others only when some are forgotten: each
   * move leaves a gap, and gaps slow down every look.
   */
  readonly #renewed = new Set<K>()

  constructor(most = 10_000) {
    super()
    this.#most = most
  }

  override set(key: K, value: V): this {
    if (this.size > 0.9 * this.#most && this.has(key)) this.#renewed.add(key)
    super.set(key, value)
    if (this.size > this.#most) this.#forgetOldest()
    return this
  }

  override delete(key: K): boolean {
    this.#renewed.delete(key)
    return super.delete(key)
  }

  override clear(): void {
    this.#renewed.clear()
    super.clear()
  }

  /** Forgets several at once, since the way to the oldest leads past all that were forgotten before. */
  #forgetOldest(): void {
    let left = Math.ceil(this.#most / 20)
    for (const [key, value] of this) {
      const isRenewed = this.#renewed.has(key)
      this.delete(key)
      if (isRenewed) super.set(key, value)
      else if (--left === 0) return
    }
  }
}
