export interface Clock {
  /** Lets this much time pass and everything that became due finish: milliseconds, or "20s", "5m", "24h", "3d". */
  passes(duration: number | string): Promise<void>
  now(): Date
  uninstall(): void
}
