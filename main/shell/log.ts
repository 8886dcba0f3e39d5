import { logsArray } from '../state.ts'

const MOST_ENTRIES = 1000
const MASK = '***'

const {
  log: originalConsoleLog,
  error: originalConsoleError,
  warn: originalConsoleWarn,
  info: originalConsoleInfo,
} = console

/** Has the log view show from now on what the console gets. */
export function captureConsole(): void {
  console.log = captured('log', originalConsoleLog)
  console.error = captured('error', originalConsoleError)
  console.warn = captured('warn', originalConsoleWarn)
  console.info = captured('info', originalConsoleInfo)
}

/** Secrets are masked for the terminal too: its output may end in a file. */
function captured(level: string, print: typeof console.log): typeof console.log {
  return (...values) => {
    const shown = serializeArgs(...values)
    print(...values.map((value, index) => printable(value, shown[index]!)))
    addToLogsArray(level, shown)
  }
}

/** An error goes with its stack alone: the console would print the request that it carries, and the keys in that. */
function printable(value: unknown, shown: string): unknown {
  if (shown.includes(MASK)) return shown
  return value instanceof Error ? (value.stack ?? shown) : value
}

function addToLogsArray(level: string, shown: string[]): void {
  logsArray.push(`[${level.toUpperCase()}] ${shown.join(' ')}`)
  if (logsArray.length > MOST_ENTRIES) logsArray.shift()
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

function asText(value: unknown): string {
  try {
    return withoutSecrets(String(value))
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

/** What stands before a secret, and the secret. Names have a limit, since a stranger may send one without end. */
const secretsInText = [
  /\b(Bearer\s+)[\w.~+/=-]+/gi,
  new RegExp(`([?&](?:${secretName}|key)=)[^&#\\s"'<>]+`, 'gi'),
  new RegExp(`("(?:${secretName})"\\s*:\\s*")(?!")[^"\\\\]*(?:\\\\.[^"\\\\]*)*`, 'gi'),
  // The services' keys, by their beginnings.
  /(?<!\w)(AIza|AQ\.|sk-|xai-|\$aact_)[\w*-]{8,}/g,
]

const withoutSecrets = (text: string): string =>
  secretsInText.reduce((rest, secret) => rest.replace(secret, `$1${MASK}`), text)
