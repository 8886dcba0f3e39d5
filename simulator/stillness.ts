import { type ChannelListener, subscribe, unsubscribe } from 'node:diagnostics_channel'
import type { ClientRequest, IncomingMessage } from 'node:http'
import type { Socket } from 'node:net'
import { performance } from 'node:perf_hooks'

/** Tells when everything under way in this process has come to an end or waits for the clock. */
export interface Stillness {
  comes(): Promise<void>
  close(): void
}

const QUIET_TURNS = 3
const EAGER_TURNS = 200
const PATIENCE_MS = 20_000
const { setImmediate, setTimeout } = globalThis

export function createStillness(): Stillness {
  const requests = watchRequests()
  const work = () => [...process.getActiveResourcesInfo().filter(isWork), ...requests.travelling()]

  return {
    async comes() {
      const start = performance.now()
      let events = eventsSoFar()
      let quiet = 0
      for (let turn = 0; quiet < QUIET_TURNS; turn++) {
        await (turn < EAGER_TURNS ? nextTurn() : shortSleep())
        const before = events
        events = eventsSoFar()
        quiet = events === before && work().length === 0 ? quiet + 1 : 0
        if (performance.now() - start > PATIENCE_MS) throw new Error(`No end is in sight of: ${work().join(', ')}`)
      }
    },
    close: requests.close,
  }
}

const nextTurn = () => new Promise<void>(resolve => setImmediate(resolve))
const shortSleep = () => new Promise<void>(resolve => setTimeout(resolve, 1))

/** What the event loop has been told by files, sockets and other threads. */
const eventsSoFar = () => performance.nodeTiming.uvMetricsInfo.events

/** File work, look-ups and connections being made go on by themselves; open sockets and servers merely wait. */
const isWork = (resource: string) => /Req|ConnectWrap$/.test(resource)

interface RequestUnderWay {
  address: string
  port(): number | undefined
}

/** What Node.js tells about HTTP requests; what of it is there depends on the channel. */
interface News {
  request: ClientRequest & IncomingMessage & { origin?: string }
  socket: Socket
}

/**
 * Follows HTTP requests on both of their ends. One that has arrived whole at a server of this process no longer
 * travels: either that server works on it, which shows elsewhere, or it waits for the clock.
 */
function watchRequests() {
  const underWay = new Map<object, RequestUnderWay>()
  const atServer = new Map<number | undefined, IncomingMessage>()

  const events: Record<string, (news: News) => void> = {
    'undici:request:create': ({ request }) => {
      underWay.set(request, { address: `${request.origin}${request.path}`, port: () => undefined })
    },
    'undici:client:sendHeaders': ({ request, socket }) => {
      const entry = underWay.get(request)
      if (entry) entry.port = () => socket.localPort
    },
    'undici:request:trailers': ({ request }) => underWay.delete(request),
    'undici:request:error': ({ request }) => underWay.delete(request),
    'http.client.request.created': ({ request }) => {
      if (request.getHeader('upgrade')) return
      underWay.set(request, { address: request.host + request.path, port: () => request.socket?.localPort })
      request.once('close', () => underWay.delete(request))
    },
    'http.server.request.start': ({ request, socket }) => atServer.set(socket.remotePort, request),
    'http.server.response.finish': ({ socket }) => atServer.delete(socket.remotePort),
  }
  for (const [name, listener] of Object.entries(events)) subscribe(name, listener as ChannelListener)

  return {
    travelling: () =>
      [...underWay.values()].filter(({ port }) => !atServer.get(port())?.complete).map(({ address }) => address),
    close() {
      for (const [name, listener] of Object.entries(events)) unsubscribe(name, listener as ChannelListener)
    },
  }
}
