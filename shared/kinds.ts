import * as v from 'valibot'

// The kinds of settings. Each knows what stands in for a value that is missing or makes no sense, since a file may have
// been edited by hand; a new account begins with the same.

interface Kind<T> extends v.GenericSchema<unknown, T> {
  /** Takes nothing but what makes sense. */
  strict: v.GenericSchema<unknown, T>
}

const kind = <T>(strict: v.GenericSchema<unknown, T>, usual: (found?: { value?: unknown }) => T): Kind<T> => ({
  ...v.fallback(strict, usual as v.Fallback<v.GenericSchema<unknown, T>>),
  strict,
})

/** Absent until somebody sets it. */
export const unset = <T>({ strict }: Kind<T>) => v.fallback(v.optional(strict), undefined)

export const flag = (usual = false) => kind(v.boolean(), () => usual)

export type OnOff = 'habilitada' | 'desabilitada'

/** A switch that is stored as a word. */
export const onOff = () => oneOf<OnOff>(['habilitada', 'desabilitada'], 'desabilitada')

/** One of some words, in capitals or not. */
export function oneOf<const T extends string>(values: readonly T[], usual: NoInfer<T>) {
  const meant = (typed: string) => values.find(value => value.toLowerCase() === typed.toLowerCase())
  return kind<T>(v.picklist(values), found => meant(String(found?.value)) ?? usual)
}

const words = v.union([v.string(), v.pipe(v.number(), v.toString())])

/** Takes numbers as well, as somebody may have typed them into a file, and names that only the service knows. */
export const text = <T extends string = string>(usual = '' as NoInfer<T>) =>
  kind(words as unknown as v.GenericSchema<unknown, T>, () => usual)

/** A number as the defaults and text fields write it, or as the window stores it after an edit. */
export type NumericValue = string | number

const numbers = v.union([
  v.number(),
  v.custom<string>(value => typeof value === 'string' && !Number.isNaN(Number(value))),
  // The number counts in "30 minutos", which somebody has typed into a file.
  v.pipe(v.string(), v.transform(Number.parseFloat), v.number()),
])

export const numeric = (usual: NumericValue) => kind(numbers, () => usual)

export const number = (usual: number) => kind(v.pipe(numbers, v.toNumber()), () => usual)

/** A text that makes no sense leaves its place empty: the n-th of one list may belong to the n-th of another. */
export const texts = () => kind(v.array(text()), () => [])

const isRecord = (value: unknown): boolean => typeof value === 'object' && value !== null && !Array.isArray(value)

/** Keeps the parts that nobody knows. */
export function record<const Parts extends v.ObjectEntries>(parts: Parts) {
  type Value = v.InferOutput<v.ObjectSchema<Parts, undefined>>
  const strict = v.looseObject(parts) as unknown as v.GenericSchema<unknown, Value>
  return kind(strict, () => v.parse(strict, {}))
}

/** A list, without what is no record in it. */
export const records = <T>(item: v.GenericSchema<unknown, T>, ...usual: T[]) =>
  kind(v.pipe(v.array(v.unknown()), v.filterItems(isRecord), v.array(item)), () => structuredClone(usual))
