import * as v from 'valibot'
import { type Fault, Refusal } from './service.ts'

/** How a service words what is wrong with a field of a request. */
export interface Wording {
  missing(field: string): Fault
  unknown(field: string): Fault
  wrongType(field: string, expected: string, received: string): Fault
}

/** Reads a body by its schema. A field that the schema lacks is refused like one that the service does not know. */
export function readBody<Schema extends v.GenericSchema>(
  schema: Schema,
  body: unknown,
  wording: Wording,
): v.InferOutput<Schema> {
  const result = v.safeParse(schema, body)
  if (result.success) return result.output
  throw new Refusal(faultOf(result.issues[0], wording))
}

function faultOf(issue: v.BaseIssue<unknown>, wording: Wording): Fault {
  const field = (v.getDotPath(issue) ?? '').replace(/\.(\d+)/g, '[$1]')
  if (issue.kind === 'validation') return { message: issue.message, param: field }
  if (issue.expected === 'never') return wording.unknown(field)
  if (issue.received === 'undefined') return wording.missing(field)
  return wording.wrongType(field, issue.expected ?? '', issue.received)
}
