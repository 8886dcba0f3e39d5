const MOST_LETTERS = 40_000

/** Cuts a long text at a free line, or else at the end of a line or a word: goods side by side keep their prices. */
export function partsOf(text: string): string[] {
  const parts: string[] = []
  let rest = text
  while (rest.length > MOST_LETTERS) {
    const ends = ['\n\n', '\n', ' '].map(gap => rest.lastIndexOf(gap, MOST_LETTERS))
    const end = ends.find(place => place > MOST_LETTERS / 2) ?? MOST_LETTERS
    parts.push(rest.slice(0, end))
    rest = rest.slice(end)
  }
  return [...parts, rest]
}
