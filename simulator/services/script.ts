import { STATUS_CODES } from 'node:http'
import { type Question, Refusal, type Service, type ServiceName } from './service.ts'

/**
 * The first entry that fits a request answers it. Of several entries for the same requests each answers once, in
 * order, and the last one stays: `[{ status: 503 }, { answer: 'Oi' }]` fails once.
 */
export interface ScriptedAnswer {
  /** Only requests whose newest turn says this, in capitals or not. */
  contains?: string
  /** Only this service; without it every model service, never the webhooks. */
  service?: ServiceName
  /** What the request asks for. Without it an answer is meant for customers, a failure or a delay for everything. */
  kind?: Question['kind']
  answer?: string
  /** The service's whole answer, for what it does only now and then. */
  body?: object
  /** The model declines to answer, in the service's form for that. */
  declines?: boolean
  /** What a speaking model says before the answer, as OpenAI's realtime service does now and then. */
  preamble?: string
  /** 402 is an empty balance, which each service reports in its own way. */
  status?: number
  /** With a failure: the service's name for it, in place of the usual one. */
  code?: string
  /** With a failure: the seconds after which the service wants to be asked again. */
  retryAfter?: number
  /** Milliseconds on the clock until the answer goes out. */
  delay?: number
  /** The line breaks before there is an answer. */
  breaksOff?: boolean
}

export type Script = ReturnType<typeof createScript>

export function createScript() {
  let entries: ScriptedAnswer[] = []
  const readings = new Map<string, string>()
  return {
    /** Says what people mean who speak less plainly: by their words, what a model answers to a question about them. */
    reads(meanings: Record<string, string>): void {
      for (const [words, answer] of Object.entries(meanings)) readings.set(words.toLowerCase(), answer)
    },
    set(answers: (ScriptedAnswer | string)[]): void {
      entries = answers.map(answer => (typeof answer === 'string' ? { answer } : answer))
    },
    meaningOf: ({ kind, text }: Question): string | undefined =>
      ['choice', 'booking', 'answer'].includes(kind) ? readings.get(text.toLowerCase()) : undefined,
    next(service: ServiceName, question: Question): ScriptedAnswer {
      const entry = entries.find(entry => fits(entry, service, question))
      if (!entry) return {}
      const others = entries.filter(other => other !== entry)
      if (others.some(other => isForTheSame(other, entry))) entries = others
      return entry
    },
  }
}

/** A scripted failure in the words of the service. */
export function failureOf({ failures }: Service, { status = 500, code, retryAfter, answer }: ScriptedAnswer): Refusal {
  const usual = failures?.[status] ?? { message: STATUS_CODES[status] ?? '' }
  return new Refusal({ status, ...usual, ...(code && { code }), retryAfter, message: answer ?? usual.message })
}

const isFailure = ({ status = 200 }: ScriptedAnswer) => status >= 300

function fits(entry: ScriptedAnswer, service: ServiceName, { kind, text }: Question): boolean {
  const isPlainAnswer = (entry.answer !== undefined || entry.body || entry.declines) && !isFailure(entry)
  return (
    (entry.service ? entry.service === service : service !== 'hooks') &&
    (entry.kind ?? (isPlainAnswer ? 'reply' : kind)) === kind &&
    text.toLowerCase().includes((entry.contains ?? '').toLowerCase())
  )
}

const isForTheSame = (one: ScriptedAnswer, other: ScriptedAnswer) =>
  one.contains === other.contains && one.service === other.service && one.kind === other.kind
