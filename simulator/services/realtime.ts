import { randomUUID } from 'node:crypto'
import type { IncomingHttpHeaders, IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { speechAsPcm } from './audio.ts'
import { converse } from './conversation.ts'
import { openai, openaiWording } from './openai.ts'
import { clientEvent, type Order, type Session } from './realtime-events.ts'
import { readBody } from './schema.ts'
import { failureOf, type Script } from './script.ts'
import { type Fault, isValidKey, type Question, Refusal } from './service.ts'

const PATH = '/openai/v1/realtime'
const MODEL = 'gpt-realtime-2.1-mini'

/** What comes over a line: its opening without a body, and then every event. */
type Recorder = (method: 'GET' | 'SEND', query: { model: string }, body: unknown) => void

/** OpenAI's realtime service: it talks over a line for as long as its client likes. */
export function serveLines(server: Server, script: Script, record: Recorder): WebSocketServer {
  const lines = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const { pathname, searchParams } = new URL(request.url!, 'http://localhost')
    const refusal = refusalOf(pathname, request.headers)
    if (refusal) return socket.end(`HTTP/1.1 ${refusal}\r\nContent-Length: 0\r\n\r\n`)
    const query = { model: searchParams.get('model') ?? '' }
    record('GET', query, '')
    lines.handleUpgrade(request, socket, head, line => {
      const { take, complain, greet } = talkOver(line, script)
      const fault = faultOf(request.headers, query.model)
      if (fault) return complain(fault)
      greet()
      line.on('message', data => {
        const event = JSON.parse(String(data))
        record('SEND', query, event)
        void take(event)
      })
    })
  })
  return lines
}

function refusalOf(path: string, { authorization }: IncomingHttpHeaders): string | undefined {
  if (path !== PATH) return '404 Not Found'
  return authorization ? undefined : '401 Unauthorized'
}

/** What the service notices only when the line is open. */
function faultOf({ authorization, ...headers }: IncomingHttpHeaders, model: string): Fault | undefined {
  const key = authorization!.replace('Bearer ', '')
  if (!isValidKey(key)) return { message: 'Incorrect API key provided.', code: 'invalid_api_key' }
  if ('openai-beta' in headers) return { message: 'The beta API is not supported.', code: 'unsupported_beta' }
  if (model !== MODEL) return { message: `Model "${model}" is not supported in realtime mode.`, code: 'invalid_model' }
  return undefined
}

/** The faults after which the line is closed, each with its code. */
const closings: { [code: string]: number } = {
  invalid_api_key: 3000,
  insufficient_quota: 1013,
  credit_balance_exhausted: 1013,
  invalid_model: 4000,
  unsupported_beta: 4000,
  model_not_found: 4004,
}

const sameVoice: Fault = {
  message: 'The voice cannot be changed once the model has spoken.',
  code: 'cannot_update_voice',
  param: 'session.audio.output.voice',
}

/** What the instructions have to say: otherwise the model answers a text in place of reading it. */
const ordersReading = /\b(leia|read)\b.*\b(palavra por palavra|word for word)\b/is

const TOKENS_PER_LETTER = 1.35
const DELTA_BYTES = 9600

function talkOver(line: WebSocket, script: Script) {
  let session: Session = { type: 'realtime' }
  let hasSpoken = false

  const send = (type: string, content: object) =>
    line.send(JSON.stringify({ type, event_id: `event_${randomUUID()}`, ...content }))

  function complain({ type = 'invalid_request_error', code, message, param }: Fault, event_id?: string): void {
    send('error', { error: { type, code, message, param, event_id } })
    const closing = closings[code ?? '']
    if (closing) line.close(closing, `${type}.${code}`)
  }

  async function take(event: { event_id?: string }): Promise<void> {
    try {
      const asked = readBody(clientEvent, event, openaiWording)
      if (asked.type === 'response.create') return await respond({ ...session, ...asked.response })
      if (hasSpoken && asked.session.audio?.output.voice) throw new Refusal(sameVoice)
      session = { ...session, ...asked.session }
      send('session.updated', { session })
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      complain(error.fault, event.event_id)
    }
  }

  async function respond({ instructions = '', input, max_output_tokens }: Order): Promise<void> {
    const text = input.flatMap(({ content }) => content.map(part => part.text)).join('\n')
    const question: Question = {
      kind: 'speech',
      text,
      unscripted: () => (ordersReading.test(instructions) ? text : converse(text, instructions)),
      inForm: speechAsPcm,
    }
    const scripted = script.next('openai', question)
    const { status = 200, delay, breaksOff, preamble, answer = question.unscripted() } = scripted
    if (delay) await new Promise(resolve => setTimeout(resolve, delay))
    if (breaksOff) return line.terminate()
    const response = { id: `resp_${randomUUID()}`, object: 'realtime.response' }
    send('response.created', { response: { ...response, status: 'in_progress', output: [] } })
    if (status >= 300) return fail(response, failureOf(openai, scripted).fault)
    const mostLetters = typeof max_output_tokens === 'number' ? max_output_tokens / TOKENS_PER_LETTER : Infinity
    const said = answer.slice(0, mostLetters)
    const output = [preamble, said].flatMap(words => (words ? speak(response.id, words) : []))
    const isCut = said !== answer
    const status_details = isCut ? { type: 'incomplete', reason: 'max_output_tokens' } : null
    send('response.done', {
      response: { ...response, output, status: isCut ? 'incomplete' : 'completed', status_details },
    })
  }

  function fail(response: object, fault: Fault): void {
    if (closings[fault.code ?? '']) throw new Refusal(fault)
    const { type = 'invalid_request_error', code = type, message } = fault
    const error = { type, code, message }
    const status_details = { type: 'failed', error }
    send('response.done', { response: { ...response, output: [], status: 'failed', status_details } })
  }

  /** Says something as an item of its own, the sound in many pieces. */
  function speak(response_id: string, transcript: string): object {
    const item = { id: `item_${randomUUID()}`, type: 'message', role: 'assistant' }
    const place = { response_id, item_id: item.id, output_index: 0, content_index: 0 }
    const sound = speechAsPcm(transcript)
    hasSpoken = true
    send('response.output_item.added', { response_id, item: { ...item, status: 'in_progress', content: [] } })
    send('response.content_part.added', { ...place, part: { type: 'audio', transcript: '' } })
    for (let start = 0; start < sound.length; start += DELTA_BYTES) {
      const delta = sound.subarray(start, start + DELTA_BYTES).toString('base64')
      send('response.output_audio.delta', { ...place, delta })
    }
    send('response.output_audio_transcript.delta', { ...place, delta: transcript })
    send('response.output_audio.done', place)
    send('response.output_audio_transcript.done', { ...place, transcript })
    const done = { ...item, status: 'completed', content: [{ type: 'output_audio', transcript }] }
    send('response.output_item.done', { response_id, item: done })
    return done
  }

  return { take, complain, greet: () => send('session.created', { session }) }
}
