import { telephoneOf } from '../../../shared/telephones.ts'

/** The numbers in what somebody has typed or pasted, one in each line or between commas, and what is none. */
export function numbersTyped(text: string, read = telephoneOf): { numbers: string[]; others: string[] } {
  const entries = text
    .split(/[\n\t,;]/)
    .map(entry => entry.trim())
    .filter(Boolean)
  return { numbers: entries.flatMap(entry => read(entry) ?? []), others: entries.filter(entry => !read(entry)) }
}
