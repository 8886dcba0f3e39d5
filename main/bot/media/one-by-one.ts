/** Makes a queue: each work begins when the one before it is over, however that has ended. */
export function oneByOne() {
  let newest: Promise<unknown> = Promise.resolve()
  return <T>(work: () => Promise<T>): Promise<T> => {
    const done = newest.then(work)
    newest = done.catch(() => {})
    return done
  }
}
