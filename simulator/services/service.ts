import type { IncomingHttpHeaders, OutgoingHttpHeaders } from 'node:http'
import type { Readable } from 'node:stream'
import type { Failure } from './records.ts'
import type { Asked } from './understanding.ts'

export type ServiceName = 'openai' | 'gemini' | 'xai' | 'ondrix' | 'hooks'
export const recordKeeperNames = ['google', 'bookings', 'billing', 'site'] as const
export type RecordKeeperName = (typeof recordKeeperNames)[number]

/** A request as it reaches a service. */
export interface Incoming {
  at: Date
  method: string
  path: string
  query: Record<string, string>
  headers: IncomingHttpHeaders
  /** JSON and forms as records, a form's file as `{name, mimetype, base64}`; anything else as text. */
  body: unknown
  size: number
}

export interface Service {
  /** Checks a request as the real service does and tells what it asks for; a `Refusal` is raised. */
  read(request: Incoming): Question
  errorBody(refusal: Refusal): object
  errorHeaders?(refusal: Refusal): OutgoingHttpHeaders
  /** What the service says when it fails by no fault of the request. 402 is an empty balance, whatever its status. */
  failures?: Record<number, Fault>
}

export interface Question {
  /** A reply is for a customer; what the application itself asks has the name that `questions` gives it. */
  kind: 'reply' | Asked | 'transcription' | 'speech' | 'drawing'
  /** What the newest turn of the request says. */
  text: string
  /** What is answered when nobody has scripted an answer. */
  unscripted(): string
  /** Brings an answer into the service's form: a JSON record, or the bytes of a recording. */
  inForm(answer: string): object | Buffer
  /** How a model declines to answer, where that has a form of its own. */
  declined?(): object
}

/** A service that keeps records and answers from them; nobody scripts it. */
export interface RecordKeeper {
  records: { fails: Failure[] }
  /** Does what is asked; a `Refusal` is raised. */
  answer(request: Incoming): Reply
  refuse(refusal: Refusal, request: Incoming): Reply
}

export interface Reply {
  /** 200 unless it is given. */
  status?: number
  headers?: OutgoingHttpHeaders
  /** A record, a file, the text of a page, or what has no end. */
  body?: object | Buffer | string | Readable
}

/** What is wrong, in the service's words. */
export interface Fault {
  /** The HTTP status, 400 unless it is given. */
  status?: number
  message: string
  type?: string
  code?: string
  param?: string
  /** Seconds. */
  retryAfter?: number
}

export class Refusal extends Error {
  status: number
  fault: Fault

  constructor(fault: Fault) {
    super(fault.message)
    this.status = fault.status ?? 400
    this.fault = fault
  }
}

/** In this world every key that begins with "key" is valid. */
export const isValidKey = (key: string) => key.startsWith('key')

const LETTERS_PER_TOKEN = 4

export const tokensIn = (text: string) => text.length / LETTERS_PER_TOKEN

/** The part of an answer that the tokens suffice for. */
export const cut = (answer: string, tokens = Infinity) => answer.slice(0, Math.max(0, tokens * LETTERS_PER_TOKEN))
