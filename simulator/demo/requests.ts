import { setTimeout as delay } from 'node:timers/promises'
import type { AnyMessageContent } from 'baileys'
import * as v from 'valibot'
import { channels } from '../../shared/channels.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import type { World } from '../index.ts'
import { voiceNote } from '../services/index.ts'
import type { Chat, Instance, Message, Phone } from '../whatsapp/index.ts'
import type { Activity, ChatMessage, State } from './answers.ts'

/** Somebody asked for what is not there. */
export class NotFound extends Error {}

interface Request<Input> {
  input: v.GenericSchema<unknown, Input>
  answer: (world: World, input: Input) => unknown
}

const request = <Input>(input: Request<Input>['input'], answer: Request<Input>['answer']) =>
  ({ input, answer }) as Request<unknown>

const instance = v.string()
const number = v.pipe(
  v.union([v.string(), v.number()]),
  v.transform(value => String(value).replace(/\D/g, '')),
  v.minLength(5, 'is no phone number'),
)

const letter = v.pipe(
  v.object({
    instance,
    from: number,
    name: v.optional(v.string()),
    text: v.optional(v.string()),
    file: v.optional(v.object({ name: v.string(), mimetype: v.string(), base64: v.pipe(v.string(), v.base64()) })),
    caption: v.optional(v.string()),
    /** True makes a voice note of the text or the audio file; a text is what the voice says. */
    voice: v.optional(v.union([v.boolean(), v.string()])),
    fromMe: v.optional(v.boolean()),
  }),
  v.check(({ text, file, voice }) => Boolean(text || file || typeof voice === 'string'), 'The message is empty'),
)

type Letter = v.InferOutput<typeof letter>

const answers = v.array(
  v.object({
    contains: v.optional(v.string()),
    service: v.optional(v.picklist(['openai', 'gemini', 'xai', 'ondrix', 'hooks'])),
    answer: v.optional(v.string()),
    status: v.optional(v.number()),
    delay: v.optional(v.number()),
  }),
)

const advance = v.union([v.pipe(v.number(), v.minValue(0)), v.string()])
const changes = v.custom<Partial<InstanceSettings>>(value => value?.constructor === Object, 'is no record')
const chat = v.object({ instance, chat: number })

/** What other programs, and the page with the phones, can ask of the simulated world. */
export const requests: Record<string, Request<unknown>> = {
  'GET /api/state': request(v.object({}), state),
  'POST /api/pair': request(v.object({ instance, number }), pair),
  'POST /api/drop': request(v.object({ instance }), (world, { instance }) => instanceOf(world, instance).drops()),
  'POST /api/unlink': request(v.object({ instance }), (world, { instance }) =>
    phoneOf(world, instance).unlinks(instance),
  ),
  'POST /api/messages': request(letter, send),
  'GET /api/messages': request(chat, (world, input) => chatOf(world, input)?.history.map(asShown) ?? []),
  'GET /api/activity': request(chat, (world, input) => ({ kind: activity(world, chatOf(world, input)) })),
  'POST /api/models': request(v.object({ answers }), (world, { answers }) => world.services.script(answers)),
  'GET /api/requests': request(v.object({}), world => world.services.requests),
  'POST /api/settings': request(v.object({ instance, changes }), (world, { instance, changes }) =>
    world.saveSettings(changes, instance),
  ),
  'POST /api/clock': request(v.object({ advance }), (world, { advance }) => world.passes(advance)),
}

function state({ clock, windowAddress, services, network }: World): State {
  const instances: State['instances'] = { default: { status: 'close', qr: null } }
  for (const { id, status, qr } of network.instances.values()) instances[id] = { status, qr: qr ?? null }
  return { now: clock.now().toISOString(), window: windowAddress, hooks: services.addresses.hooks, instances }
}

function instanceOf({ network }: World, id: string): Instance {
  const instance = network.instances.get(id)
  if (!instance) throw new NotFound(`No instance "${id}" has connected`)
  return instance
}

function phoneOf(world: World, instanceId: string): Phone {
  const { phone } = instanceOf(world, instanceId)
  if (!phone) throw new NotFound(`The instance "${instanceId}" is not paired with a phone`)
  return phone
}

/** The phones that the instances were last paired with: there the chats stay when the instance is unlinked. */
const owners = new Map<string, Phone>()
const PATIENCE_MS = 20_000

/** Asks for a code as the window does, if none is shown, and answers when the instance is connected. */
async function pair(world: World, { instance: id, number }: { instance: string; number: string }): Promise<void> {
  const instance = () => world.network.instances.get(id)
  if (instance()?.status === 'open') throw new Error(`The instance "${id}" is paired already`)
  if (!instance()?.qr) world.window.send(channels.START_WHATS, id)
  const qr = await soon(() => instance()?.qr, `The instance "${id}" shows no code to scan`)
  const phone = world.phone(number)
  await phone.scans(qr)
  owners.set(id, phone)
  // A newly linked device has to connect once more.
  await world.passes('5s')
  await soon(() => instance()?.status === 'open', `The instance "${id}" did not connect`)
}

async function soon<T>(look: () => T, otherwise: string): Promise<NonNullable<T>> {
  for (let waited = 0; waited < PATIENCE_MS; waited += 50) {
    const seen = look()
    if (seen) return seen
    await delay(50)
  }
  throw new Error(otherwise)
}

async function send(world: World, letter: Letter): Promise<{ id: string }> {
  const owner = phoneOf(world, letter.instance)
  const customer = world.phone(letter.from, letter.name)
  const chat = letter.fromMe ? owner.to(customer) : customer.to(owner)
  const { id } = await chat.sends(contentOf(letter))
  return { id }
}

function contentOf({ text, file, caption = text, voice }: Letter): AnyMessageContent {
  const says = typeof voice === 'string' ? voice : voice && text
  if (says && !file) return { audio: voiceNote(says), ptt: true, mimetype: 'audio/ogg; codecs=opus' }
  if (!file) return { text: text! }
  const { name: fileName, mimetype } = file
  const bytes = Buffer.from(file.base64, 'base64')
  if (/^image\/(jpeg|png|webp)$/.test(mimetype)) return { image: bytes, mimetype, caption }
  if (mimetype.startsWith('video/')) return { video: bytes, mimetype, caption }
  if (mimetype.startsWith('audio/')) return { audio: bytes, mimetype, ptt: Boolean(voice) }
  return { document: bytes, mimetype, fileName, caption }
}

/** The chat with the instance's owner, on the customer's phone. */
function chatOf(world: World, { instance, chat }: { instance: string; chat: string }): Chat | undefined {
  // This one exists before it has ever connected.
  if (instance !== 'default') instanceOf(world, instance)
  const owner = world.network.instances.get(instance)?.phone ?? owners.get(instance)
  return owner && world.phone(chat).to(owner)
}

const asShown = ({ file, ...message }: Message): ChatMessage => ({
  ...message,
  at: message.at.toISOString(),
  base64: file?.toString('base64'),
})

const ACTIVITY_FADES_AFTER_MS = 25_000

function activity({ clock }: World, chat: Chat | undefined): Activity['kind'] {
  const newest = chat?.typing.at(-1)
  if (!newest || newest.kind === 'paused') return null
  const isOver = chat!.inbox.some(({ at }) => at > newest.at) || +clock.now() - +newest.at > ACTIVITY_FADES_AFTER_MS
  return isOver ? null : (newest.kind as Activity['kind'])
}
