import type { GenericSchema } from 'valibot'
import type { ChatRequest } from './chat.ts'
import { isRetired, type Model } from './models.ts'
import type { Wording } from './schema.ts'
import { type Fault, type Incoming, type Question, Refusal, type Service } from './service.ts'

/** What differs between the services that speak OpenAI's language. */
export interface Dialect extends Omit<Service, 'read'> {
  models: Record<string, Model>
  endpoints: Record<string, (request: Incoming, dialect: Dialect) => Question>
  chatRequest: GenericSchema<unknown, ChatRequest>
  wording: Wording
  noKey: Fault
  wrongKey(masked: string): Fault
  unknownModel(name: string, path: string): Fault
  retiredModel?(name: string): Fault
  unreadablePicture: Fault
}

export function findModel(serves: Model['serves'], name: string, { at, path }: Incoming, dialect: Dialect): Model {
  const model = dialect.models[name]
  if (model?.serves !== serves) throw new Refusal(dialect.unknownModel(name, path))
  if (isRetired(model, at)) throw new Refusal((dialect.retiredModel ?? dialect.unknownModel)(name, path))
  return model
}

/** A model that thinks takes a temperature only when it is told not to think. */
export function checkThinking({ efforts }: Model, field: string, effort?: string, temperature?: number): void {
  if (effort && !efforts) throw unsupported(field)
  if (effort && !efforts?.includes(effort)) {
    const known = efforts?.map(name => `'${name}'`).join(', ')
    const message = `Unsupported value: '${effort}' is not supported with this model. Supported values are: ${known}.`
    throw new Refusal({ message, param: field, code: 'unsupported_value' })
  }
  if (efforts && effort !== 'none' && temperature !== undefined) throw unsupported('temperature')
}

const unsupported = (param: string) =>
  new Refusal({ message: `Unsupported parameter: '${param}' is not supported with this model.`, param })

export const inSeconds = (date: Date) => Math.floor(date.getTime() / 1000)
