const MOST_PAGES = 100

/** Gives the entries of a list, page by page. `next` is what the service wants to hear for the page after this one. */
export async function* entriesOf<Entry, Next>(
  ask: (next?: Next) => Promise<{ entries: Entry[]; next?: Next }>,
): AsyncGenerator<Entry> {
  let next: Next | undefined
  for (let pages = 0; pages < MOST_PAGES; pages++) {
    const page = await ask(next)
    yield* page.entries
    next = page.next
    if (next === undefined) return
  }
  throw new Error('A lista do serviço não tem fim')
}
