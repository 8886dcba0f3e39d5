import { WebSocket } from 'ws'
import type {
  Answers,
  CallArguments,
  CallChannel,
  MessageArguments,
  MessageChannel,
  NoticeChannel,
  Notices,
} from '../shared/channels.ts'
import { GOING_AWAY, type PageFrame, type ShellFrame } from '../shared/wire.ts'

/** The window without a screen: speaks to the application exactly as the page does. */
export interface WindowClient {
  send<C extends MessageChannel>(channel: C, ...payload: MessageArguments<C>): void
  call<C extends CallChannel>(channel: C, ...payload: CallArguments<C>): Promise<Answers[C]>
  /** The first notice of this kind that nobody has taken yet; waits for it if need be. */
  hears<C extends NoticeChannel>(channel: C, fits?: (...payload: Notices[C]) => boolean): Promise<Notices[C]>
  /** Drops the notices that nobody has taken. */
  forgets(): void
  close(): void
}

interface Notice {
  channel: string
  payload: unknown[]
}

const PATIENCE_MS = 90_000
const { setTimeout, clearTimeout } = globalThis

/** Opens the page's connection to the application at the window's address. */
export async function openWindow(address: string): Promise<WindowClient> {
  const heard: Notice[] = []
  /** Each takes the notice that somebody waits for, and tells whether this was it. */
  const waiting = new Set<(notice: Notice) => boolean>()
  const openCalls = new Map<number, PromiseWithResolvers<unknown>>()
  let lastCall = 0

  // Where the page comes from elsewhere, the application's own address stands behind the "#".
  const server = address.split('#').at(-1)!
  const socketAddress = new URL('socket', server.replace(/^http/, 'ws'))
  const socket = new WebSocket(socketAddress, { origin: new URL(server).origin })
  socket.on('message', data => receive(JSON.parse(String(data))))
  await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject))

  function receive(frame: ShellFrame): void {
    if ('channel' in frame) {
      if (![...waiting].some(take => take(frame))) heard.push(frame)
      return
    }
    const answer = openCalls.get(frame.call)
    openCalls.delete(frame.call)
    if (frame.error === undefined) answer?.resolve(frame.answer)
    else answer?.reject(new Error(frame.error))
  }

  const tell = (frame: PageFrame) => socket.send(JSON.stringify(frame))

  return {
    send: (channel, ...payload) => tell({ channel, payload }),
    call(channel, ...payload) {
      const answer = Promise.withResolvers<unknown>()
      openCalls.set(++lastCall, answer)
      tell({ channel, payload, call: lastCall })
      return answer.promise as Promise<never>
    },
    hears<C extends NoticeChannel>(channel: C, fits: (...payload: Notices[C]) => boolean = () => true) {
      const isIt = (notice: Notice) => notice.channel === channel && fits(...(notice.payload as Notices[C]))
      const known = heard.findIndex(isIt)
      if (known >= 0) return Promise.resolve(heard.splice(known, 1)[0]!.payload as Notices[C])
      return new Promise<Notices[C]>((resolve, reject) => {
        const patience = setTimeout(() => reject(new Error(`The window never heard "${channel}"`)), PATIENCE_MS)
        const take = (notice: Notice) => {
          if (!isIt(notice)) return false
          clearTimeout(patience)
          resolve(notice.payload as Notices[C])
          return waiting.delete(take)
        }
        waiting.add(take)
      })
    },
    forgets: () => void heard.splice(0),
    close: () => socket.close(GOING_AWAY),
  }
}
