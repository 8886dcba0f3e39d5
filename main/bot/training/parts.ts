const MOST_LETTERS = 40_000

/** Cuts a long text, at the end of a line where there is one. */
export function partsOf(text: string): string[] {
  const parts: string[] = []
  let rest = text
  while (rest.length > MOST_LETTERS) {
    const end = [rest.lastIndexOf('\n', MOST_LETTERS), rest.lastIndexOf(' ', MOST_LETTERS)].find(place => place > 0)
    parts.push(rest.slice(0, end ?? MOST_LETTERS))
    rest = rest.slice(end ?? MOST_LETTERS)
  }
  return [...parts, rest]
}
