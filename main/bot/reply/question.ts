import type { InstanceSettings } from '../../../shared/settings.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { type Said, untoldIn } from '../chat/index.ts'
import { type Attachment, quotedIn } from '../media/index.ts'
import type { Turn } from '../turn.ts'
import { answerLanguage, wishToBook } from './texts.ts'

/**
 * What the model that answers reads of a turn: what it has to know, then the customer's messages in order. What is not his
 * stands in brackets, a line each.
 */
export function questionOf(turn: Turn, attachments: Attachment[]): string {
  const messages = turn.heard.flatMap(({ msg, words }) => [
    quotation(msg),
    ...attachments.filter(({ id }) => id === msg.key.id).map(mark),
    words.toLowerCase(),
  ])
  const lines = [answerLanguage(turn.instanceId), ...rulesFor(turn), ...untoldIn(turn).map(asLine), ...messages]
  return lines.filter(Boolean).join('\n')
}

const inOneLine = (words: string): string => words.replace(/\s+/g, ' ').trim()

const asLine = ({ by, words }: Said): string =>
  `[${by === 'shop' ? 'A loja escreveu' : 'O cliente escreveu antes'}: "${inOneLine(words)}"]`

/** Otherwise models confirm appointments that no calendar knows, and promise an end of messages that goes on. */
function rulesFor({ settings, instanceId }: Turn): string[] {
  const bookingWords = wordsToBook(settings, instanceId)
  const wayOut = settings.OPT_OUT_FOLLOWUP === 'habilitada' && settings.PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP.trim()
  return [
    bookingWords && `[Você não marca, muda nem cancela horários. Quem quer isso escreve "${bookingWords}".]`,
    wayOut && `[Quem não quer mais receber mensagens da loja escreve "${wayOut}".]`,
  ].filter(rule => typeof rule === 'string')
}

function wordsToBook({ AGENDAMENTO_FLAG, AGENDAMENTO_COM_IA, PALAVRA_CHAVE }: InstanceSettings, instanceId: string) {
  if (AGENDAMENTO_FLAG !== true) return undefined
  return AGENDAMENTO_COM_IA === false ? PALAVRA_CHAVE.trim() : wishToBook(instanceId)
}

const LONGEST_QUOTE = 1000

/** A customer who quotes a message speaks of it. */
function quotation(msg: WaMessage): string | undefined {
  const words = quotedIn(msg)?.slice(0, LONGEST_QUOTE)
  return words && `[Em resposta a: "${inOneLine(words)}"]`
}

const mark = ({ name, file }: Attachment): string =>
  file ? `[Arquivo: ${name}]` : `[Arquivo que você não consegue abrir: ${name}. Diga isso ao cliente.]`
