import type { WaMessage } from '../../../shared/whatsapp.ts'
import { type Content, partOf } from './content.ts'

type Sayings = { [Kind in keyof Content]?: (part: NonNullable<Content[Kind]>) => string | null | undefined }

/** What contents without a text of their own say. */
const sayings: Sayings = {
  buttonsResponseMessage: ({ selectedDisplayText }) => selectedDisplayText,
  templateButtonReplyMessage: ({ selectedDisplayText }) => selectedDisplayText,
  listResponseMessage: ({ title }) => title,
  interactiveResponseMessage: ({ body }) => body?.text,
  locationMessage: ({ name, address, comment, degreesLatitude, degreesLongitude }) =>
    marked('Localização', [name, address, comment, `${degreesLatitude}, ${degreesLongitude}`]),
  liveLocationMessage: ({ caption, degreesLatitude, degreesLongitude }) =>
    marked('Localização em tempo real', [caption, `${degreesLatitude}, ${degreesLongitude}`]),
  contactMessage: contact => marked('Contato', [nameAndNumbers(contact)]),
  contactsArrayMessage: ({ contacts }) => marked('Contatos', (contacts ?? []).map(nameAndNumbers), '; '),
  productMessage: ({ product, body }) =>
    marked('Produto do catálogo', [
      product?.title,
      priceOf(product?.salePriceAmount1000 || product?.priceAmount1000, product?.currencyCode),
      body,
    ]),
  orderMessage: ({ itemCount, totalAmount1000, totalCurrencyCode, message }) =>
    marked('Pedido pelo catálogo', [`itens: ${itemCount}`, priceOf(totalAmount1000, totalCurrencyCode), message]),
  pollCreationMessage: ({ name, options }) =>
    marked('Enquete', [name, ...(options ?? []).map(({ optionName }) => `- ${optionName}`)], '\n'),
  eventMessage: ({ name, description }) => marked('Evento', [name, description]),
  groupInviteMessage: ({ groupName, caption }) => marked('Convite para um grupo', [groupName, caption]),
  sendPaymentMessage: ({ noteMessage }) => marked('Pagamento pelo WhatsApp', [noteIn(noteMessage)]),
  requestPaymentMessage: ({ noteMessage }) => marked('Cobrança pelo WhatsApp', [noteIn(noteMessage)]),
  // A Pix key, for one. Its details are meant for programs, but a model reads them as well.
  interactiveMessage: ({ header, body, nativeFlowMessage }) =>
    marked('Mensagem com botões', [
      header?.title,
      body?.text,
      ...(nativeFlowMessage?.buttons ?? []).map(({ buttonParamsJson }) => buttonParamsJson),
    ]),
  placeholderMessage: () => marked('Mensagem que só abre no celular', []),
}

const kinds = Object.keys(sayings) as (keyof Content)[]

/** What a content that is neither a text nor a file says in words; nothing where it has none. */
export function sayingOf(msg: WaMessage): string {
  for (const kind of kinds) {
    const part = partOf(msg, kind)
    if (part) return (sayings[kind] as (part: unknown) => string | undefined)(part) ?? ''
  }
  return ''
}

const marked = (kind: string, words: (string | null | undefined)[], separator = ', '): string =>
  `[${[kind, words.filter(Boolean).join(separator)].filter(Boolean).join(': ')}]`

const noteIn = (note?: Content | null) => note?.extendedTextMessage?.text ?? note?.conversation

function nameAndNumbers({ displayName, vcard }: NonNullable<Content['contactMessage']>): string {
  const numbers = [...(vcard ?? '').matchAll(/^(?:[\w-]+\.)?TEL\b[^:\r\n\u2028\u2029]*:(.*)$/gm)].map(([, number]) =>
    number!.trim(),
  )
  return [displayName, ...numbers].filter(Boolean).join(', ')
}

/** WhatsApp counts in thousandths. */
function priceOf(thousandths: unknown, currency?: string | null): string | undefined {
  if (!thousandths || !/^[A-Z]{3}$/.test(currency ?? '')) return undefined
  return (Number(thousandths) / 1000).toLocaleString('pt-BR', { style: 'currency', currency: currency! })
}
