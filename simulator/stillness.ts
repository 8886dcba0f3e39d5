import type { ChildProcess } from 'node:child_process'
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
  const watchers = [watchRequests(), watchPrograms()]
  const work = () => [
    ...process.getActiveResourcesInfo().filter(isWork),
    ...watchers.flatMap(({ underWay }) => underWay()),
  ]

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
    close() {
      for (const { close } of watchers) close()
    },
  }
}

const nextTurn = () => new Promise<void>(resolve => setImmediate(resolve))
const shortSleep = () => new Promise<void>(resolve => setTimeout(resolve, 1))

/** What the event loop has been told by files, sockets and other threads. */
const eventsSoFar = () => performance.nodeTiming.uvMetricsInfo.events

/** File work, look-ups and connections being made go on by themselves; open sockets and servers merely wait. */
const isWork = (resource: string) => /Req|ConnectWrap$/.test(resource)

/** What Node.js tells of the work that leaves this thread; which members there are depends on the channel. */
interface News {
  request: ClientRequest & IncomingMessage & { origin?: string }
  socket: Socket
  process: ChildProcess
}

function listen(listeners: Record<string, (news: News) => void>): () => void {
  const all = Object.entries(listeners) as [string, ChannelListener][]
  for (const [channel, listener] of all) subscribe(channel, listener)
  return () => {
    for (const [channel, listener] of all) unsubscribe(channel, listener)
  }
}

/** Programs that convert sound and pictures end by themselves; a browser does not. */
function watchPrograms() {
  const programs = new Set<ChildProcess>()
  const close = listen({
    child_process: ({ process }) => {
      programs.add(process)
      process.once('close', () => programs.delete(process))
    },
  })
  const commands = () => [...programs].map(({ spawnargs }) => String(spawnargs))
  return { underWay: () => commands().filter(command => /\bff(mpeg|probe)\b/.test(command)), close }
}

/**
 * Follows HTTP requests on both of their ends. One that has arrived whole at a server of this process no longer
 * travels: either that server works on it, which shows elsewhere, or it waits for the clock.
 */
function watchRequests() {
  const sent = new Map<object, { address: string; port(): number | undefined }>()
  const atServer = new Map<number | undefined, IncomingMessage>()
  const close = listen({
    'undici:request:create': ({ request }) => {
      sent.set(request, { address: `${request.origin}${request.path}`, port: () => undefined })
    },
    'undici:client:sendHeaders': ({ request, socket }) => {
      const entry = sent.get(request)
      if (entry) entry.port = () => socket.localPort
    },
    'undici:request:trailers': ({ request }) => sent.delete(request),
    'undici:request:error': ({ request }) => sent.delete(request),
    'http.client.request.created': ({ request }) => {
      if (request.getHeader('upgrade')) return
      sent.set(request, { address: request.host + request.path, port: () => request.socket?.localPort })
      request.once('close', () => sent.delete(request))
    },
    'http.server.request.start': ({ request, socket }) => atServer.set(socket.remotePort, request),
    'http.server.response.finish': ({ socket }) => atServer.delete(socket.remotePort),
  })
  const travelling = () => [...sent.values()].filter(({ port }) => !atServer.get(port())?.complete)
  return { underWay: () => travelling().map(({ address }) => address), close }
}
