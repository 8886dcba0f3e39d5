/*
 * Maps each method and path to a schema for the input and a function that answers from the world.
 * The functions find the instance or phone concerned, act on it, and return what is to be sent
 * back; NotFound marks a thing that does not exist, while other errors pass through. The one state
 * kept here is owners, which lets a chat be read after its account was unlinked.
 */
import * as v from 'valibot'
import { getAllInstances } from '../../main/storage/index.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import type { World } from '../index.ts'
import { questionNames } from '../services/index.ts'
import { type Chat, closingCodes, type Instance, type Message, type Phone } from '../whatsapp/index.ts'
import type { Activity, ChatMessage, State } from './answers.ts'
import { equip } from './equipment.ts'
import { contentOf, instance, type Letter, letter, number } from './letters.ts'
import { putRecords, showRecords, worldRecords } from './records.ts'

/** Somebody asked for what is not there. */
export class NotFound extends Error {}

interface Request<Input> {
  input: v.GenericSchema<unknown, Input>
  answer: (world: World, input: Input) => unknown
}

/**
 * Infers Input from the schema, so that each answer function is checked against its own input. The
 * cast then drops that type, because requests with different inputs have to fit into one record.
 */
const request = <Input>(input: Request<Input>['input'], answer: Request<Input>['answer']) =>
  ({ input, answer }) as Request<unknown>

const answers = v.array(
  v.object({
    contains: v.optional(v.string()),
    service: v.optional(v.picklist(['openai', 'gemini', 'xai', 'ondrix', 'hooks'])),
    answer: v.optional(v.string()),
    status: v.optional(v.pipe(v.number(), v.integer(), v.minValue(200), v.maxValue(599))),
    delay: v.optional(v.pipe(v.number(), v.minValue(0))),
    retryAfter: v.optional(v.number()),
    kind: v.optional(v.picklist(['reply', ...questionNames, 'transcription', 'speech', 'drawing'])),
    code: v.optional(v.string()),
    declines: v.optional(v.boolean()),
    breaksOff: v.optional(v.boolean()),
  }),
)

/**
 * Any string passes here, even "soon"; making sense of it is left to the world when it moves the
 * clock.
 */
const advance = v.union([v.pipe(v.number(), v.minValue(0)), v.string()])
/**
 * Accepts plain objects only: an array has another constructor, and null has none. Which settings
 * it names is not looked at here.
 */
const changes = v.custom<Partial<InstanceSettings>>(value => value?.constructor === Object, 'is no record')
const chat = v.object({ instance, chat: number })
const count = v.pipe(v.number(), v.integer(), v.minValue(0))
/** With a code WhatsApp closes the session and says why; a 402 names the ban. */
const drop = v.object({
  instance,
  code: v.optional(v.picklist(closingCodes)),
  ban: v.optional(v.object({ code: count, expire: count })),
})
/** What the account's phone says by itself. */
const automaticTexts = v.object({ instance, greeting: v.optional(v.string()), absence: v.optional(v.string()) })
const limits = v.object({
  strangersPerDay: v.optional(count),
  messagesPerSecond: v.optional(count),
  lookUpsPerMinute: v.optional(count),
})

/** What other programs, and the page with the phones, can ask of the simulated world. */
export const requests: Record<string, Request<unknown>> = {
  'GET /api/state': request(v.object({}), state),
  'POST /api/pair': request(v.object({ instance, number }), async (world, { instance, number }) => {
    // Comes before pairing, so an account used for the first time already has keys and hours when
    // it connects. For an account equipped before, it returns at once.
    await equip(world, instance)
    await world.pair(world.phone(number), instance)
  }),
  'POST /api/drop': request(drop, (world, { instance, code, ban }) => {
    const dropped = instanceOf(world, instance)
    // A ban counts only together with a code; without one the connection just drops.
    return code ? dropped.closes(code, ban) : dropped.drops()
  }),
  'POST /api/unlink': request(v.object({ instance }), (world, { instance }) =>
    phoneOf(world, instance).unlinks(instance),
  ),
  'POST /api/greeting': request(automaticTexts, (world, { instance, ...texts }) => {
    // Only the texts that were sent are assigned, so a greeting can be changed without touching
    // the absence text.
    Object.assign(phoneOf(world, instance), texts)
  }),
  'POST /api/messages': request(letter, send),
  'GET /api/messages': request(chat, (world, input) => chatOf(world, input)?.history.map(asShown) ?? []),
  'GET /api/activity': request(chat, (world, input) => ({ kind: activity(world, chatOf(world, input)) })),
  'POST /api/models': request(v.object({ answers }), (world, { answers }) => world.services.script(answers)),
  'GET /api/world': request(v.object({}), showRecords),
  'POST /api/world': request(worldRecords, putRecords),
  'GET /api/requests': request(v.object({}), world => world.services.requests),
  'POST /api/settings': request(v.object({ instance, changes }), async (world, { instance, changes }) => {
    // Has to precede the caller's changes: equip writes demo keys on first use, and in the other
    // order it would overwrite a GEMINI_KEY sent with this very request.
    await equip(world, instance)
    await world.saveSettings(changes, instance)
  }),
  'POST /api/limits': request(limits, ({ network }, changes) => void Object.assign(network.limits, changes)),
  'POST /api/clock': request(v.object({ advance, asleep: v.optional(v.boolean()) }), (world, { advance, asleep }) =>
    asleep ? world.sleeps(advance) : world.passes(advance),
  ),
}

function state({ clock, windowAddress, services, network }: World): State {
  const instances: State['instances'] = {}
  // The default account is listed even before it is stored, and the set keeps it from appearing
  // twice afterwards.
  for (const id of new Set(['default', ...getAllInstances()])) {
    // An account that is stored but has not connected is missing on the network, and is shown as
    // closed and without a code.
    const { status = 'close', qr = null } = network.instances.get(id) ?? {}
    instances[id] = { status, qr }
  }
  // The time is that of the simulated clock, which requests can move ahead of the machine's.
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
  // Remembered at each successful lookup, not at pairing. Unlinking goes through here as well, so
  // the phone is noted just before the account loses it.
  owners.set(instanceId, phone)
  return phone
}

/** The phones that the accounts were last paired with: there the chats stay when the account is unlinked. */
const owners = new Map<string, Phone>()

async function send(world: World, letter: Letter): Promise<{ id: string }> {
  const owner = phoneOf(world, letter.instance)
  const customer = world.phone(letter.from, letter.name)
  // Leaving hidden out keeps the way the customer was addressed last; false switches back
  // explicitly.
  if (letter.hidden !== undefined) customer.addressing = letter.hidden ? 'hidden' : 'lid'
  // The chat is taken from the sender's side, so the same call serves both directions.
  const chat = letter.fromMe ? owner.to(customer) : customer.to(owner)
  // Searched in the sender's own history. An id that is not found there does not fail: the message
  // goes out without a quote.
  const quoted = chat.history.find(({ id }) => id === letter.quotes)
  return idOf(quoted ? await chat.answers(quoted, contentOf(letter)) : await chat.sends(contentOf(letter)))
}

const idOf = ({ id }: Message) => ({ id })

/** The chat with the account's owner, on the customer's phone; none before the account was first paired. */
function chatOf(world: World, { instance, chat }: { instance: string; chat: string }): Chat | undefined {
  // Tells an unknown instance, which is an error, from a known one that was never paired, which
  // gives undefined and so an empty list of messages.
  if (!getAllInstances().includes(instance)) throw new NotFound(`There is no instance "${instance}"`)
  // The phone paired now comes first; the remembered one fills in only while the account has none.
  const owner = world.network.instances.get(instance)?.phone ?? owners.get(instance)
  return owner && world.phone(chat).to(owner)
}

/**
 * The file is taken out and sent as base64, since a Buffer would turn into a long list of numbers
 * in JSON. Without a file, base64 is undefined and vanishes from the JSON.
 */
const asShown = ({ file, ...message }: Message): ChatMessage => ({
  ...message,
  at: message.at.toISOString(),
  base64: file?.toString('base64'),
})

const ACTIVITY_FADES_AFTER_MS = 25_000

function activity({ clock }: World, chat: Chat | undefined): Activity['kind'] {
  const newest = chat?.typing.at(-1)
  if (!newest || newest.kind === 'paused') return null
  // Typing is over once a message has arrived after it, or when it is more than 25 seconds old by
  // the simulated clock. A sign from 12:00:00 still shows at 12:00:25 and is gone a millisecond
  // later.
  const isOver = chat!.inbox.some(({ at }) => at > newest.at) || +clock.now() - +newest.at > ACTIVITY_FADES_AFTER_MS
  return isOver ? null : (newest.kind as Activity['kind'])
}
