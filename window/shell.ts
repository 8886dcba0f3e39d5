import type {
  Answers,
  CallArguments,
  CallChannel,
  MessageArguments,
  MessageChannel,
  NoticeChannel,
  Notices,
} from '../shared/channels.ts'
import { PAGE_RECORD, type PageFrame, type PageRecord, type ShellFrame } from '../shared/wire.ts'
import { translate } from './i18n/index.ts'

const RECONNECT_DELAY_MS = 500

const listeners = new Map<string, Set<(...payload: never) => void>>()
const connectionListeners = new Set<() => void>()
const openCalls = new Map<number, PromiseWithResolvers<unknown>>()
let lastCall = 0
let connection: PromiseWithResolvers<WebSocket> | undefined
let connectionLost = false

/** What the main process has sent with the page; a page of the development server comes without. */
export function pageRecord(): PageRecord | null {
  return JSON.parse(document.getElementById(PAGE_RECORD)?.textContent ?? 'null')
}

/** Tells the main process something; without a connection the message waits for the next one. */
export function send<C extends MessageChannel>(channel: C, ...payload: MessageArguments<C>): void {
  void connected().then(socket => tell(socket, { channel, payload }))
}

/** Asks the main process; fails when its handler does, or when the connection breaks before the answer. */
export async function call<C extends CallChannel>(channel: C, ...payload: CallArguments<C>): Promise<Answers[C]> {
  const number = ++lastCall
  const socket = await connected()
  const answer = Promise.withResolvers<unknown>()
  openCalls.set(number, answer)
  tell(socket, { channel, payload, call: number })
  return answer.promise as Promise<Answers[C]>
}

const tell = (socket: WebSocket, frame: PageFrame): void => socket.send(JSON.stringify(frame))

/** Whether the main process is still at something that the page has asked for. */
export const isWaiting = (): boolean => openCalls.size > 0

const lastAnswers = new Map<string, Promise<unknown>>()

/**
 * Sends a message that is answered on a channel of its own, and takes that answer. One request at a time: the answers
 * don't say what they answer.
 */
export function ask<C extends MessageChannel, R extends NoticeChannel>(
  channel: C,
  reply: R,
  ...payload: MessageArguments<C>
): Promise<Notices[R]> {
  const answer = Promise.allSettled([lastAnswers.get(channel)]).then(
    () =>
      new Promise<Notices[R]>((resolve, reject) => {
        const stops = [
          on(reply, (...answer) => settle(() => resolve(answer))),
          onConnectionChange(() => connectionLost && settle(() => reject(new Error(translate('closed.interrupted'))))),
        ]
        const settle = (act: () => void) => {
          for (const stop of stops) stop()
          act()
        }
        send(channel, ...payload)
      }),
  )
  lastAnswers.set(channel, answer)
  return answer
}

/** Listens until the returned function is called. */
export function on<C extends NoticeChannel>(channel: C, listener: (...payload: Notices[C]) => void): () => void {
  const all = listeners.get(channel) ?? new Set()
  listeners.set(channel, all.add(listener))
  return () => all.delete(listener)
}

/** True from the moment a connection breaks until the next one stands. */
export const isConnectionLost = (): boolean => connectionLost

export function onConnectionChange(listener: () => void): () => void {
  connectionListeners.add(listener)
  return () => connectionListeners.delete(listener)
}

/** The first message makes the connection, so the page's listeners stand before the first notice arrives. */
function connected(): Promise<WebSocket> {
  if (!connection) {
    connection = Promise.withResolvers()
    connect()
  }
  return connection.promise
}

function connect(): void {
  const socket = new WebSocket(socketAddress())
  socket.onmessage = ({ data }) => receive(JSON.parse(data))
  socket.onopen = () => {
    connection?.resolve(socket)
    changeConnectionLost(false)
    socket.addEventListener('close', loseConnection)
  }
  socket.onclose = () => setTimeout(connect, RECONNECT_DELAY_MS)
}

function loseConnection(): void {
  connection = Promise.withResolvers()
  for (const answer of openCalls.values()) answer.reject(new Error(translate('closed.interrupted')))
  openCalls.clear()
  changeConnectionLost(true)
}

function changeConnectionLost(lost: boolean): void {
  connectionLost = lost
  for (const listener of connectionListeners) listener()
}

function receive(frame: ShellFrame): void {
  if ('channel' in frame) {
    for (const listener of listeners.get(frame.channel) ?? []) listener(...(frame.payload as never))
    return
  }
  const answer = openCalls.get(frame.call)
  openCalls.delete(frame.call)
  if (frame.error === undefined) answer?.resolve(frame.answer)
  else answer?.reject(new Error(frame.error))
}

/** Beside the page; a page of the development server finds the main process's address behind the "#" of its own. */
function socketAddress(): URL {
  const page = import.meta.env.DEV ? location.hash.slice(1) : location.href
  const address = new URL('socket', page)
  address.protocol = 'ws:'
  return address
}
