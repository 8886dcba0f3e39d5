/** The bytes that could be copied in the time that it takes to open a file. */
export const BYTES_PER_FILE = 50_000

/** Tells how much of a work is done, from 0 to 1, in so many steps; its parts are reported as they are done. */
export function progressOf(total: number, tell: (share: number) => void, steps = 100): (part: number) => void {
  let done = 0
  let told = 0
  return part => {
    done += part
    const share = Math.floor((steps * done) / total) / steps
    if (share <= told) return
    told = share
    tell(share)
  }
}
