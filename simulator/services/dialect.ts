/*
 * Holds what the services speaking OpenAI's language have in common: the description of a dialect
 * and the checks an endpoint runs on a request. The checks return nothing when all is well and
 * throw a Refusal otherwise. Limits and most error texts come from the dialect, so one check
 * serves several services.
 */
import type { GenericSchema } from 'valibot'
import type { ChatRequest } from './chat.ts'
import { type Format, isOneOf } from './files.ts'
import { isRetired, type Model } from './models.ts'
import type { Wording } from './schema.ts'
import { type Fault, type Incoming, type Question, Refusal, type Service, tokensIn } from './service.ts'

/** What differs between the services that speak OpenAI's language. */
export interface Dialect extends Omit<Service, 'read'> {
  models: Record<string, Model>
  endpoints: Record<string, (request: Incoming, dialect: Dialect) => Question>
  chatRequest: GenericSchema<unknown, ChatRequest>
  wording: Wording
  noKey: Fault
  wrongKey(masked: string): Fault
  unknownModel(name: string, path: string): Fault
  /**
   * May be left out; findModel then answers for a retired model as for an unknown one.
   */
  retiredModel?(name: string): Fault
  pictures: Format[]
  unreadablePicture: Fault
  /** How much one request may hold, with the conversation that it goes on with. */
  mostTokens: number
  tooLong: Fault
  /** Whether a model takes a temperature also while it thinks. */
  thinksAtAnyTemperature?: boolean
}

export function findModel(serves: Model['serves'], name: string, { at, path }: Incoming, dialect: Dialect): Model {
  const model = dialect.models[name]
  // A model that exists but serves another purpose is answered as unknown too.
  if (model?.serves !== serves) throw new Refusal(dialect.unknownModel(name, path))
  if (isRetired(model, at)) throw new Refusal((dialect.retiredModel ?? dialect.unknownModel)(name, path))
  return model
}

export function checkLength(text: string, { mostTokens, tooLong }: Dialect): void {
  // A text of exactly mostTokens still passes.
  if (tokensIn(text) > mostTokens) throw new Refusal(tooLong)
}

/**
 * 20 MiB, which is 20,971,520 bytes, for each picture and not for all together.
 */
const PICTURE_LIMIT = 20 * 2 ** 20

export function checkPictures(files: Buffer[], { readsPictures }: Model, dialect: Dialect): void {
  const isReadable = (file: Buffer) => file.length <= PICTURE_LIMIT && isOneOf(dialect.pictures, file)
  // A request without pictures passes for any model. One picture too large or of another format
  // refuses the whole request.
  if (files.length > 0 && !(readsPictures && files.every(isReadable))) throw new Refusal(dialect.unreadablePicture)
}

interface Thinking {
  effort?: string
  temperature?: number
  /** How the endpoint calls the effort. */
  field: string
}

export function checkThinking(
  { efforts }: Model,
  { effort, temperature, field }: Thinking,
  { thinksAtAnyTemperature }: Dialect,
): void {
  // A model without efforts refuses the field itself; one that has them refuses, below, a value
  // that is not among them and names those that are.
  if (effort && !efforts) throw unsupported(field)
  if (effort && !efforts?.includes(effort)) {
    const known = efforts?.map(name => `'${name}'`).join(', ')
    const message = `Unsupported value: '${effort}' is not supported with this model. Supported values are: ${known}.`
    throw new Refusal({ message, param: field, code: 'unsupported_value' })
  }
  // A model with efforts counts as thinking when none is named, so leaving the effort out does not
  // make a temperature acceptable.
  const thinks = efforts && effort !== 'none'
  // Compared with undefined because a temperature of 0 is also one that was sent.
  if (thinks && temperature !== undefined && !thinksAtAnyTemperature) throw unsupported('temperature')
}

const unsupported = (param: string) =>
  new Refusal({ message: `Unsupported parameter: '${param}' is not supported with this model.`, param })

export const inSeconds = (date: Date) => Math.floor(date.getTime() / 1000)
