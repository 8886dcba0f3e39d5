import type { ChildProcess } from 'node:child_process'
import { type ChannelListener, subscribe } from 'node:diagnostics_channel'
import type { ClientRequest, IncomingMessage } from 'node:http'
import type { Socket } from 'node:net'
import { performance } from 'node:perf_hooks'

const QUIET_TURNS = 3
const EAGER_TURNS = 200
/** A minute; on a busy computer, where everything takes longer, so does a turn. */
const MOST_TURNS = 50_000
const { setImmediate, setTimeout } = globalThis

let resting: Promise<void> | undefined
let turns = 0
let quietTurns = 0

/** Resolves when everything under way in this process has come to an end, or waits for the clock. */
export function comesToRest(): Promise<void> {
  turns = 0
  quietTurns = 0
  resting ??= untilQuiet()
  return resting
}

async function untilQuiet(): Promise<void> {
  try {
    let events = eventsSoFar()
    while (quietTurns < QUIET_TURNS) {
      await (turns < EAGER_TURNS ? nextTurn() : shortSleep())
      turns += 1
      const before = events
      events = eventsSoFar()
      quietTurns = events === before && workUnderWay().length === 0 ? quietTurns + 1 : 0
      if (turns > MOST_TURNS) throw new Error(`No end is in sight of: ${workUnderWay().join(', ') || 'its events'}`)
    }
  } finally {
    resting = undefined
  }
}

const nextTurn = () => new Promise<void>(resolve => setImmediate(resolve))
const shortSleep = () => new Promise<void>(resolve => setTimeout(resolve, 1))

/** What the event loop has been told by files, sockets and other threads. */
const eventsSoFar = () => performance.nodeTiming.uvMetricsInfo.events

const workUnderWay = () => [...fileWorkAndLookUps(), ...travellingRequests(), ...converters(), ...hiddenWork.values()]

/** Open sockets and servers are no work: they wait. */
const fileWorkAndLookUps = () => process.getActiveResourcesInfo().filter(resource => /Req|ConnectWrap$/.test(resource))

const programs = new Set<ChildProcess>()

/** Programs that read and convert files end by themselves; a browser does not. */
const converters = () => [...programs].map(({ spawnargs }) => String(spawnargs)).filter(isConverter)
const isConverter = (command: string) => /\bff(mpeg|probe)\b|\breaders\W\w+\.ts$/.test(command)

/** Work of which Node.js lists nothing, by what it is called. */
const hiddenWork = new Map<object, string>()

/** Has the rest wait for something that native code does on its own. */
export async function underWay<T>(name: string, work: Promise<T>): Promise<T> {
  hiddenWork.set(work, name)
  try {
    return await work
  } finally {
    hiddenWork.delete(work)
  }
}

interface Request {
  address: string
  /** The port on the client's side. */
  port(): number | undefined
}

const requests = new Map<object, Request>()
const atServer = new Map<number | undefined, IncomingMessage>()

/**
 * A request that has arrived whole at a server of this process no longer travels: either that server works on it,
 * which shows elsewhere, or it waits for the clock.
 */
const travellingRequests = () =>
  [...requests.values()].filter(({ port }) => !atServer.get(port())?.complete).map(({ address }) => address)

/** What Node.js tells of work that leaves this thread; which members there are depends on the channel. */
interface News {
  request: ClientRequest & IncomingMessage & { origin?: string }
  socket: Socket
  process: ChildProcess
}

const listeners: Record<string, (news: News) => void> = {
  child_process({ process }) {
    programs.add(process)
    process.once('close', () => programs.delete(process))
  },
  'undici:request:create': ({ request }) => {
    requests.set(request, { address: `${request.origin}${request.path}`, port: () => undefined })
  },
  'undici:client:sendHeaders': ({ request, socket }) => {
    const sent = requests.get(request)
    if (sent) sent.port = () => socket.localPort
  },
  'undici:request:trailers': ({ request }) => requests.delete(request),
  'undici:request:error': ({ request }) => requests.delete(request),
  'http.client.request.created': ({ request }) => {
    if (request.getHeader('upgrade')) return
    requests.set(request, { address: request.host + request.path, port: () => request.socket?.localPort })
    request.once('close', () => requests.delete(request))
  },
  'http.server.request.start': ({ request, socket }) => atServer.set(socket.remotePort, request),
  'http.server.response.finish': ({ socket }) => atServer.delete(socket.remotePort),
}
for (const [channel, listener] of Object.entries(listeners)) subscribe(channel, listener as ChannelListener)
