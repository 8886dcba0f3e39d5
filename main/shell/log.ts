import { format } from 'node:util'
import { LatestMap } from '../latest-map.ts'
import { logsArray } from '../state.ts'

const MOST_ENTRIES = 1000
const MOST_LETTERS = 10_000
const MASK = '***'

const { log: originalConsoleLog, error: originalConsoleError, warn: originalConsoleWarn } = console

/** From now on the log view shows what the console gets. */
export function captureConsole(): void {
  console.log = captured('log', printTogether)
  console.info = captured('info', printTogether)
  console.debug = printTogether
  console.error = captured('error', inTurn(originalConsoleError))
  console.warn = captured('warn', inTurn(originalConsoleWarn))
}

/** What the terminal has yet to get. */
let waiting: string[] = []

/** Prints a line with all others of this moment: a write for each was a tenth of what a message costs. */
function printTogether(...values: unknown[]): void {
  if (waiting.length === 0) setImmediate(printWaiting)
  waiting.push(format(...values))
}

/** The end of the process waits for no moment to be over. */
export function printWaiting(): void {
  if (waiting.length > 0) originalConsoleLog(waiting.join('\n'))
  waiting = []
}

/** Prints at once, behind what came before. */
const inTurn =
  (print: typeof console.log): typeof console.log =>
  (...values) => {
    printWaiting()
    print(...values)
  }

function captured(level: string, print: typeof console.log): typeof console.log {
  return (...values) => {
    const shown = serializeArgs(...values)
    // Secrets are masked here too: the terminal's output may end in a file.
    const isChanged = (value: unknown, index: number) => typeof value === 'string' || shown[index]!.includes(MASK)
    print(...values.map((value, index) => (isChanged(value, index) ? shown[index] : value)))
    keep(level, shown)
  }
}

export const addToLogsArray = (level: string, ...values: unknown[]): void => keep(level, serializeArgs(...values))

function keep(level: string, shown: string[]): void {
  const line = shortened(`[${level.toUpperCase()}] ${shown.join(' ')}`)
  const now = timeOf(new Date())
  logsArray.push(level === 'log' ? `${now} ${line}` : counted(line, now))
  if (logsArray.length > MOST_ENTRIES) logsArray.shift()
}

/** The latest warnings, by their words. */
const warnings = new LatestMap<string, { entry: string; times: number; since: string }>(100)

/** What warns in the same words again takes the place of its earlier entry: an outage of hours would fill the log. */
function counted(line: string, now: string): string {
  const earlier = warnings.get(line)
  const place = earlier ? logsArray.lastIndexOf(earlier.entry) : -1
  if (place >= 0) logsArray.splice(place, 1)
  const { times, since } = earlier && place >= 0 ? earlier : { times: 0, since: now }
  const entry = `${now} ${line}${times > 0 ? ` (${times + 1} vezes desde ${since})` : ''}`
  warnings.set(line, { entry, times: times + 1, since })
  return entry
}

const twoDigits = (number: number): string => String(number).padStart(2, '0')

/** By the computer's clock, as its owner reads it, and the same in every language. */
function timeOf(date: Date): string {
  const day = `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
  return `${day} ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}:${twoDigits(date.getSeconds())}`
}

export function serializeArgs(...values: unknown[]): string[] {
  return values.map(value => (typeof value === 'object' && value !== null && asJson(value)) || asText(value))
}

function asJson(value: object): string | undefined {
  try {
    return JSON.stringify(value, readable, 2)
  } catch {
    return undefined
  }
}

/** Characters that a terminal obeys: it would let a customer's text clear the screen or fill the clipboard. */
const commands = /[^\P{Cc}\s]/gu

function asText(value: unknown): string {
  try {
    return withoutSecrets(String(value)).replace(commands, '�')
  } catch {
    return '[object]'
  }
}

/** What the log shows of a member: an error carries the request that failed, and with it keys and customers' data. */
function readable(this: Record<string, unknown>, name: string, value: unknown): unknown {
  const original = this[name]
  if (original instanceof Error) {
    const { message, status, code } = original as Error & { status?: unknown; code?: unknown }
    return { message, status, code }
  }
  if (value && wholeSecretName.test(name)) return MASK
  return typeof value === 'string' ? withoutSecrets(value) : value
}

/** "OPENAI_KEY" and "refreshToken" are secrets; "max_tokens", "totalTokenCount" and a message's "key" are not. */
const secretName =
  '[\\w-]{0,50}(?:authorization|cookie|passw|secret|senha|token(?!s|count))[\\w-]{0,50}|[\\w-]{1,50}key'
const wholeSecretName = new RegExp(`^(?:${secretName})$`, 'i')

/** What stands before a secret, and the secret. Texts come from strangers: a name without end must not take for ever. */
const secretsInText = [
  /\b(Bearer\s+)[\w.~+/=-]+/gi,
  new RegExp(`([?&](?:${secretName}|key)=)[^&#\\s"'<>]+`, 'gi'),
  new RegExp(`("(?:${secretName})"\\s*:\\s*")(?!")[^"\\\\]*(?:\\\\.[^"\\\\]*)*`, 'gi'),
  // The services' keys, by their beginnings.
  /(?<!\w)(AIza|AQ\.|sk-|xai-|\$aact_)[\w*-]{8,}/g,
]

/** In every secret's name or beginning: most lines have none of them, and are through in one look. */
const hints = /bearer|auth|cookie|passw|secret|senha|token|[\w?&-]key|AIza|AQ\.|sk-|xai-|\$aact_/i

function withoutSecrets(text: string): string {
  const rest = shortened(text)
  return hints.test(rest) ? secretsInText.reduce((line, secret) => line.replace(secret, `$1${MASK}`), rest) : rest
}

const shortened = (text: string) => (text.length > MOST_LETTERS ? `${text.slice(0, MOST_LETTERS)}…` : text)
