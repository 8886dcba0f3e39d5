import { MINUTE_MS } from '../../../shared/units.ts'
import { placeToGo } from '../util/index.ts'

/** Why a system did not take what it was sent. */
interface Fault {
  reason: string
  /** Whether it has nothing yet and may take it later. What it has and fails at, it might answer twice. */
  mayPass: boolean
}

/** The rest of the address may hold a password. */
export const hostOf = (address: string) => URL.parse(address)?.origin ?? 'endereço inválido'

/** Builders are told to answer within ten seconds; whoever thinks for longer has the message all the same. */
const PATIENCE_MS = MINUTE_MS
const MOST_HOPS = 3

/** Gives nothing when the body has arrived. */
export async function post(address: string, body: object, hops = MOST_HOPS): Promise<Fault | undefined> {
  try {
    const { url, headers } = requestTo(address)
    const signal = AbortSignal.timeout(PATIENCE_MS)
    const request = { method: 'POST', headers, body: JSON.stringify(body), signal }
    const response = await fetch(url, { ...request, redirect: 'manual' })
    await response.body?.cancel()
    const place = placeToGo(response, url.href)
    if (place && hops > 0) return post(place, body, hops - 1)
    const { status, statusText } = response
    return status < 400 && !place ? undefined : { reason: `${status} ${statusText}`, mayPass: isAbsent(status) }
  } catch (error) {
    // The message of such an error may hold the address.
    const { cause, name } = error as Error & { cause?: { code?: string } }
    const reason = cause?.code ?? name
    return { reason, mayPass: /^(E(?!RR_)|UND_ERR_(SOCKET|CONNECT_TIMEOUT)$)/.test(reason) }
  }
}

/** Nobody is behind the address for now: some systems do not know their own addresses while they start. */
const isAbsent = (status: number) => [404, 429, 502, 503].includes(status)

/** `fetch` refuses an address that holds a name and a password. */
function requestTo(address: string): { url: URL; headers: Record<string, string> } {
  const url = new URL(address)
  const credentials = [url.username, url.password].map(decodeURIComponent).join(':')
  url.username = ''
  url.password = ''
  const headers = { 'Content-Type': 'application/json' }
  if (credentials === ':') return { url, headers }
  return { url, headers: { ...headers, Authorization: `Basic ${Buffer.from(credentials).toString('base64')}` } }
}
