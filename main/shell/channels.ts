import * as v from 'valibot'
import type { WebSocket } from 'ws'
import {
  type Answers,
  type CallArguments,
  type CallChannel,
  calls,
  type MessageArguments,
  type MessageChannel,
  messages,
  type NoticeChannel,
  type Notices,
} from '../../shared/channels.ts'
import { GOING_AWAY, type ShellFrame } from '../../shared/wire.ts'
import { inBackground } from '../timing.ts'

/** An open page of the main window. */
export interface Page {
  send<C extends NoticeChannel>(channel: C, ...payload: Notices[C]): void
  isDestroyed(): boolean
  /** Calls back when the page has got all that it was sent so far; never when its connection breaks before. */
  whenHeard(act: () => void): void
}

type Handler = (page: Page, payload: unknown[]) => unknown

interface Connection {
  socket: WebSocket
  /** How many notices have gone into it. */
  sent: number
  /** What waits until the page has got so many of them. */
  unheard: { notices: number; act(): void }[]
}

/** A page with its latest connection. */
interface ConnectedPage extends Page {
  connection: Connection
}

const handlers = new Map<string, Handler>()
/** By the id that each page gives itself. One whose connection broke stays: it comes back as the same page. */
const pages = new Map<string, ConnectedPage>()
const openedListeners: ((page: Page) => void)[] = []
const closedListeners: (() => void)[] = []

export function onMessage<C extends MessageChannel>(
  channel: C,
  handler: (page: Page, ...payload: MessageArguments<C>) => void | Promise<void>,
): void {
  register(channel, messages[channel], handler)
}

/** The handler's result is the answer; when it fails, the page's call fails with its message. */
export function onCall<C extends CallChannel>(
  channel: C,
  handler: (page: Page, ...payload: CallArguments<C>) => Answers[C] | Promise<Answers[C]>,
): void {
  register(channel, calls[channel], handler)
}

/** Tells of every page that opens, and again when it comes back after its connection broke. */
export function onPageOpened(listener: (page: Page) => void): void {
  openedListeners.push(listener)
}

/** Tells of every page that goes, by being closed or loaded anew. */
export function onPageClosed(listener: () => void): void {
  closedListeners.push(listener)
}

export const openPages = (): Page[] => [...pages.values()].filter(page => !page.isDestroyed())
export const isPageOpen = (): boolean => openPages().length > 0

/** Reaches the main window's open pages; without one the notice is dropped. */
export function sendIPCToFrontend<C extends NoticeChannel>(channel: C, ...payload: Notices[C]): void {
  for (const page of pages.values()) page.send(channel, ...payload)
}

function register<P extends unknown[]>(
  channel: string,
  schema: v.GenericSchema<unknown, P>,
  handler: (page: Page, ...payload: P) => unknown,
): void {
  if (handlers.has(channel)) throw new Error(`O canal "${channel}" já é atendido.`)
  handlers.set(channel, (page, payload) => {
    const checked = v.safeParse(schema, payload)
    // The schema's own message quotes the value, which may be a key.
    if (!checked.success) throw new Error(`Dados inválidos em ${v.getDotPath(checked.issues[0])}.`)
    return handler(page, ...checked.output)
  })
}

/** Serves a page through its new connection, for as long as that lasts. */
export function acceptPage(socket: WebSocket, id: string): void {
  const connection: Connection = { socket, sent: 0, unheard: [] }
  const page = pages.get(id) ?? newPage(connection)
  page.connection = connection
  pages.set(id, page)
  const tell = (frame: ShellFrame) => socket.send(JSON.stringify(frame))
  socket.on('message', data => void receive(String(data), page, connection, tell))
  socket.on('error', error => console.error('❌ Conexão da janela:', error))
  socket.on('close', code => {
    if (code !== GOING_AWAY) return
    pages.delete(id)
    for (const listener of closedListeners) listener()
  })
  for (const listener of openedListeners) inBackground('Abertura da janela', () => listener(page))
}

function newPage(connection: Connection): ConnectedPage {
  const page: ConnectedPage = {
    connection,
    send(channel, ...payload) {
      page.connection.sent++
      page.connection.socket.send(JSON.stringify({ channel, payload } satisfies ShellFrame))
    },
    isDestroyed: () => page.connection.socket.readyState !== page.connection.socket.OPEN,
    whenHeard: act => void page.connection.unheard.push({ notices: page.connection.sent, act }),
  }
  return page
}

const pageFrame = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({ channel: v.string(), payload: v.array(v.unknown()), call: v.optional(v.number()), heard: v.number() }),
)

async function receive(
  text: string,
  page: Page,
  { unheard }: Connection,
  tell: (frame: ShellFrame) => void,
): Promise<void> {
  const frame = v.safeParse(pageFrame, text)
  if (!frame.success) return console.error('❌ A janela enviou uma mensagem ilegível.')
  const { channel, payload, call, heard } = frame.output
  while (unheard[0] && unheard[0].notices <= heard) unheard.shift()!.act()
  try {
    const answer = await handlerOf(channel)(page, payload)
    if (call !== undefined) tell({ call, answer })
  } catch (error) {
    console.error(`❌ O pedido "${channel}" falhou:`, error)
    if (call !== undefined) tell({ call, error: error instanceof Error ? error.message : String(error) })
  }
}

function handlerOf(channel: string): Handler {
  const handler = handlers.get(channel)
  if (!handler) throw new Error('Este canal não é atendido.')
  return handler
}
