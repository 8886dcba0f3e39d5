import { on } from 'node:events'
import type { OpenAI } from 'openai'
import { WebSocket } from 'ws'
import { config } from '../../../config.ts'
import { settings } from '../../../state.ts'
import { usableKey } from '../clients.ts'
import { ServiceError } from '../failures.ts'
import { endOfPatience, within } from '../patience.ts'

type ServerEvent = OpenAI.Realtime.RealtimeServerEvent
type EventOf<Type extends ServerEvent['type']> = Extract<ServerEvent, { type: Type }>

/** A line to OpenAI's realtime service. */
export interface Line {
  say(event: OpenAI.Realtime.RealtimeClientEvent): void
  /** The next event of these types. A complaint, the end of the line and a long silence are errors. */
  hear<Type extends ServerEvent['type']>(types: Type[]): Promise<EventOf<Type>>
  close(): void
}

const LONGEST_SILENCE_MS = 10_000

export function openLine(instanceId: string, model: string): Line {
  const address = `${config.PEXARO_OPENAI_URL.replace(/^http/, 'ws')}/realtime?model=${model}`
  const key = usableKey(settings.get(instanceId)!.OPENAI_KEY)
  const socket = new WebSocket(address, { headers: { Authorization: `Bearer ${key}` } })
  // An error that comes when nobody hears any more would end the process.
  socket.on('error', () => {})
  const events = eventsOf(socket, endOfPatience())
  return {
    say: event => socket.send(JSON.stringify(event)),
    hear: types => within(LONGEST_SILENCE_MS, () => next(events, types)),
    close: () => socket.close(1000),
  }
}

async function next<Type extends ServerEvent['type']>(events: AsyncGenerator<ServerEvent>, types: Type[]) {
  while (true) {
    const { value: event } = await events.next()
    if (types.includes(event.type)) return event as EventOf<Type>
  }
}

/** Everything that the service says until it complains or the line ends; both are errors. */
async function* eventsOf(socket: WebSocket, signal?: AbortSignal): AsyncGenerator<ServerEvent, never> {
  let reason = ''
  socket.on('close', (_code, words) => {
    reason = String(words)
  })
  for await (const [data] of on(socket, 'message', { close: ['close'], signal })) {
    const event: ServerEvent = JSON.parse(String(data))
    if (event.type === 'error') throw fault(event.error.code ?? event.error.type, event.error.message)
    yield event
  }
  // The service closes with a type and a code; a line that breaks says nothing.
  throw fault(reason.split('.').at(-1) || 'ECONNRESET', 'A ligação com o serviço de voz terminou')
}

export const fault = (code: string | undefined, message: string) => new ServiceError({ code, message })
