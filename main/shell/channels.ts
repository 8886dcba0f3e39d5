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
}

type Handler = (page: Page, payload: unknown[]) => unknown

const handlers = new Map<string, Handler>()
const pages = new Set<Page>()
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

export const openPages = (): Page[] => [...pages]
export const isPageOpen = (): boolean => pages.size > 0

/** Reaches the main window's open pages; without one the notice is dropped. */
export function sendIPCToFrontend<C extends NoticeChannel>(channel: C, ...payload: Notices[C]): void {
  for (const page of pages) page.send(channel, ...payload)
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

/** Serves a page for as long as its connection lasts; one that comes back is a new one. */
export function acceptPage(socket: WebSocket): void {
  const tell = (frame: ShellFrame) => socket.send(JSON.stringify(frame))
  const page: Page = {
    send: (channel, ...payload) => tell({ channel, payload }),
    isDestroyed: () => !pages.has(page),
  }
  pages.add(page)
  socket.on('message', data => void receive(String(data), page, tell))
  socket.on('error', error => console.error('❌ Conexão da janela:', error))
  socket.on('close', code => {
    pages.delete(page)
    if (code === GOING_AWAY) for (const listener of closedListeners) listener()
  })
  for (const listener of openedListeners) inBackground('Abertura da janela', () => listener(page))
}

const pageFrame = v.pipe(
  v.string(),
  v.parseJson(),
  v.object({ channel: v.string(), payload: v.array(v.unknown()), call: v.optional(v.number()) }),
)

async function receive(text: string, page: Page, tell: (frame: ShellFrame) => void): Promise<void> {
  const frame = v.safeParse(pageFrame, text)
  if (!frame.success) return console.error('❌ A janela enviou uma mensagem ilegível.')
  const { channel, payload, call } = frame.output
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
