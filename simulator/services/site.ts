/*
 * Answers JSON requests sent by POST from memory, keeping three lists of entries and the tokens
 * that open them. A request goes through `answerTo`, which picks a list, a handler and a schema by
 * path, reads the body and checks the key before the handler runs. The handlers share `tokens` and
 * `records`: a token has to be made by `newToken` before `waiting`, `delivered` or `take` can find
 * an account by it. Entries get their missing fields when a list is assigned, not when it is read.
 */
import * as v from 'valibot'
import type { SiteMessage, SiteMessageDraft, SiteRecords } from './records.ts'
import { readBody, type Wording } from './schema.ts'
import { type Incoming, isValidKey, type RecordKeeper, Refusal } from './service.ts'

type List = 'reminders' | 'orders' | 'messages'
/**
 * `body` arrives validated and without its `token`, which `answerTo` takes out for the key check.
 */
type Answer = (list: List, body: Record<string, unknown>) => object

/** The maker's service, with one list for each of its products. It knows these paths and nothing else. */
export function createSite() {
  const records = newRecords()
  /** The account that each feed token belongs to, for each list. */
  const tokens: Record<List, Map<string, string>> = { reminders: new Map(), orders: new Map(), messages: new Map() }

  // The maps are keyed by token, so finding one by its owner is a walk through the entries.
  // `newToken` keeps at most one per account and list, so the first match is the only one.
  const tokenOf = (list: List, account: unknown) => [...tokens[list]].find(([, owner]) => owner === account)?.[0]

  const findToken: Answer = (list, { instance }) => {
    const token = tokenOf(list, instance)
    // The messages list has its own shape for both outcomes; the other two lists report a missing
    // token as an error with a text.
    if (list === 'messages') return token ? { success: true, webhookToken: { token } } : { success: false }
    return token ? { reminderToken: { token } } : { error: true, message: 'Token não encontrado' }
  }

  const newToken: Answer = (list, { instance }) => {
    if (tokenOf(list, instance)) return { error: true, message: 'Token já existe' }
    const token = `${list}-${crypto.randomUUID()}`
    tokens[list].set(token, String(instance))
    return { success: true, newToken: { token } }
  }

  const waiting: Answer = (list, { tavrelToken, webhookToken }) => {
    // The schemas let through just one of the two names, depending on the list, and `??` takes
    // whichever came.
    const account = tokens[list].get(String(tavrelToken ?? webhookToken))
    if (!account) return { success: false }
    // The key is `reminders` for orders and messages too. The filter goes by account alone, so
    // entries with `enviado` 1 are returned as well.
    return { success: true, reminders: records[list].filter(({ instance }) => instance === account) }
  }

  const delivered: Answer = (list, { id, tavrelToken, webhookToken }) => {
    const account = tokens[list].get(String(tavrelToken ?? webhookToken))
    // The account must match besides the id, so a token cannot mark another account's entry. Ids
    // are compared strictly: "1" does not find 1.
    const message = records[list].find(message => message.id === id && message.instance === account)
    if (message) message.enviado = 1
    return { success: Boolean(message) }
  }

  const paths: Record<string, [List, Answer, v.GenericSchema<unknown, Record<string, unknown>>]> = {
    '/usuario/reminderToken': ['reminders', findToken, ofAccount],
    '/usuario/genreminderToken': ['reminders', newToken, ofAccount],
    '/usuario/getReminders': ['reminders', waiting, ofFeed],
    '/usuario/updateReminder': ['reminders', delivered, ofMessage],
    '/usuario/FoodToken': ['orders', findToken, ofAccount],
    '/usuario/genFoodToken': ['orders', newToken, ofAccount],
    '/usuario/getFoodNotifications': ['orders', waiting, ofFeed],
    '/usuario/updateFoodNotification': ['orders', delivered, ofMessage],
    '/usuario/webhookToken': ['messages', findToken, ofAccount],
    '/usuario/genWebhookToken': ['messages', newToken, ofAccount],
    '/usuario/getWebhooks': ['messages', waiting, ofFlows],
    '/usuario/updateWebhookMessage': ['messages', delivered, ofFlowMessage],
  }

  /** What the owner's own systems send to a customer. */
  function take(body: unknown): object {
    const { apiKey, ...message } = readBody(inbound, body, wording)
    const instance = tokens.messages.get(apiKey)
    // Assigning runs the setter, which gives the new message its id and `enviado`; a push onto the
    // array would skip that. Earlier messages keep the ids they have.
    if (instance) records.messages = [...records.messages, { ...message, instance }]
    return { success: Boolean(instance) }
  }

  function answerTo({ method, path, headers, body }: Incoming): object {
    if (method !== 'POST' || !headers['content-type']?.startsWith('application/json'))
      throw new Refusal({ message: 'Only JSON by POST' })
    // This path comes before the table because its body carries an `apiKey` instead of the `token`
    // that the rest must have.
    if (path === '/sendWebhook') return take(body)
    const [list, answer, schema] = paths[path] ?? []
    // An unknown path leaves all three undefined together, so past this line `schema` and `answer`
    // are certain to be there.
    if (!list) throw new Refusal({ status: 404, message: 'Not found' })
    const { token, ...asked } = readBody(schema!, body, wording)
    // A malformed body is refused by `readBody` before this, while a wrong key gets an ordinary
    // answer with `success` false.
    return isValidKey(String(token)) ? answer!(list, asked) : { success: false }
  }

  return {
    records,
    answer: request => ({ body: answerTo(request) }),
    refuse: ({ status, message }) => ({ status, body: { error: true, message } }),
  } satisfies RecordKeeper
}

function newRecords(): SiteRecords {
  // One counter serves all three lists: a reminder without an id may get 1 and the next order 2.
  let lastId = 0
  // Copies the draft, so after an assignment the stored entries are new objects and references
  // taken earlier no longer reach them.
  const complete = (draft: SiteMessageDraft): SiteMessage => ({
    ...draft,
    id: draft.id ?? ++lastId,
    enviado: draft.enviado ?? 0,
    instance: draft.instance ?? 'default',
  })
  const lists: Record<List, SiteMessage[]> = { reminders: [], orders: [], messages: [] }
  return {
    get reminders() {
      return lists.reminders
    },
    set reminders(drafts) {
      lists.reminders = drafts.map(complete)
    },
    get orders() {
      return lists.orders
    },
    set orders(drafts) {
      lists.orders = drafts.map(complete)
    },
    get messages() {
      return lists.messages
    },
    set messages(drafts) {
      lists.messages = drafts.map(complete)
    },
    fails: [],
  }
}

const token = v.string()
const id = v.union([v.string(), v.number()])
const ofAccount = v.strictObject({ token, instance: v.string() })
const ofFeed = v.strictObject({ token, tavrelToken: v.string() })
const ofMessage = v.strictObject({ token, tavrelToken: v.string(), id })
const ofFlows = v.strictObject({ token, webhookToken: v.string() })
const ofFlowMessage = v.strictObject({ token, webhookToken: v.string(), id })
/**
 * `message` and `arquivo` are both optional, so a body with just `apiKey` and `phone` passes.
 */
const inbound = v.strictObject({
  apiKey: v.string(),
  phone: v.string(),
  message: v.optional(v.string()),
  arquivo: v.optional(v.string()),
  desativarFluxo: v.optional(v.boolean()),
})

const wording: Wording = {
  missing: field => ({ message: `${field} is missing` }),
  unknown: field => ({ message: `${field} is unknown` }),
  wrongType: field => ({ message: `${field} is of the wrong type` }),
}
