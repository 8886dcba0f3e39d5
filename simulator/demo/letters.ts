import { randomUUID } from 'node:crypto'
import * as v from 'valibot'
import { isInstanceName } from '../../shared/instances.ts'
import { voiceNote } from '../services/index.ts'
import type { Sendable } from '../whatsapp/index.ts'

export const instance = v.pipe(v.string(), v.check(isInstanceName, 'is no name of an instance'))
/** However it is written, also as the address of a chat. */
export const number = v.pipe(
  v.union([v.string(), v.number()]),
  v.transform(value => String(value).replace(/@s\.whatsapp\.net$|[\s().+-]/g, '')),
  v.regex(/^\d{5,}$/, 'is no phone number'),
)

const price = v.pipe(v.number(), v.minValue(0))

/** What phones send beside texts and files. */
const others = {
  order: v.optional(v.array(v.object({ name: v.string(), price, quantity: v.pipe(v.number(), v.integer()) }))),
  product: v.optional(v.object({ name: v.string(), price })),
  contact: v.optional(v.object({ name: v.string(), number })),
  poll: v.optional(v.object({ name: v.string(), values: v.array(v.string()) })),
}

export const letter = v.pipe(
  v.object({
    instance,
    from: number,
    name: v.optional(v.string()),
    text: v.optional(v.string()),
    file: v.optional(v.object({ name: v.string(), mimetype: v.string(), base64: v.pipe(v.string(), v.base64()) })),
    caption: v.optional(v.string()),
    /** True makes a voice note of the text or the audio file; a text is what the voice says. */
    voice: v.optional(v.union([v.boolean(), v.pipe(v.string(), v.nonEmpty())])),
    /** The id of the message that this one answers. */
    quotes: v.optional(v.string()),
    fromMe: v.optional(v.boolean()),
    /** WhatsApp does not name the customer's number to the account from now on. */
    hidden: v.optional(v.boolean()),
    ...others,
  }),
  v.check(
    ({ text, file, voice, order, product, contact, poll }) =>
      Boolean(text || file || typeof voice === 'string' || order || product || contact || poll),
    'The message is empty',
  ),
)

export type Letter = v.InferOutput<typeof letter>

export function contentOf({ text, file, caption = text, voice, order, product, contact, poll }: Letter): Sendable {
  if (order) return { content: { orderMessage: cartWith(order) } }
  if (product) return { content: { productMessage: { product: inCatalogue(product) } } }
  if (contact) return { contacts: { displayName: contact.name, contacts: [cardOf(contact)] } }
  if (poll) return { poll }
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

/** A cart as its message shows it, which does not name what is in it. */
const cartWith = (items: NonNullable<Letter['order']>) => ({
  orderId: randomUUID(),
  itemCount: items.reduce((count, { quantity }) => count + quantity, 0),
  totalAmount1000: items.reduce((total, { price, quantity }) => total + price * quantity * 1000, 0),
  totalCurrencyCode: 'BRL',
})

const inCatalogue = ({ name, price }: NonNullable<Letter['product']>) => ({
  productId: name,
  title: name,
  currencyCode: 'BRL',
  priceAmount1000: price * 1000,
})

const cardOf = ({ name, number }: NonNullable<Letter['contact']>) => ({
  displayName: name,
  vcard: `BEGIN:VCARD\nVERSION:3.0\nFN:${name}\nTEL;type=CELL;waid=${number}:+${number}\nEND:VCARD`,
})
