import type { WaMessage } from '../../../shared/whatsapp.ts'
import { openQuestion } from '../dialogue/index.ts'
import { type Attachment, pageShownIn, quotedBy, quotedIn } from '../media/index.ts'
import type { Turn } from '../turn.ts'
import { shopTime, writtenEarlier } from '../util/index.ts'
import { pdfsForStaff } from './fixed-answer.ts'
import { FOR_STAFF } from './for-staff.ts'
import { answerLanguage, wishToBook } from './texts.ts'

/** What the model that answers reads of a turn: the customer's messages in order, with what stands for his files. */
export function questionOf(turn: Turn, attachments: Attachment[]): string {
  const forStaff = pdfsForStaff(turn)
  const lines = turn.heard.flatMap(({ msg, words, apology, at }) => [
    writtenEarlier(at),
    quotation(msg, attachments),
    page(msg, words),
    ...attachments.filter(({ id }) => id === msg.key.id).map(mark),
    forStaff.includes(msg) && '[Um PDF que a equipe da loja vai ler. O cliente já sabe disso.]',
    apology && '[Uma mensagem de voz que não deu para ouvir. O cliente já sabe disso.]',
    words.toLowerCase(),
  ])
  return [clock(), answerLanguage(turn.instanceId), aboutDialogue(turn) ?? aboutDeeds(turn), ...lines]
    .filter(Boolean)
    .join('\n')
}

/** Whether the shop is still open, its own clock says. */
function clock(): string | undefined {
  const time = shopTime()
  return time && `[Este é o horário de São Paulo. Na loja são ${time}.]`
}

/** "Demora muito?" is about what the customer is booking, and "o meu ou o dele?" about the question itself. */
function aboutDialogue(turn: Turn): string | undefined {
  const asked = openQuestion(turn)?.replace(/\s+/g, ' ')
  if (!asked) return undefined
  return `[A loja pergunta ao cliente: "${asked}". Ele lê isso de novo depois da sua resposta: tire só a dúvida dele, e não diga que algo já foi marcado ou feito.]`
}

/**
 * Models gladly say that they have made an appointment or kept a seat, of which no calendar and nobody of the shop knows. What
 * they want to tell the team, the staff do hear.
 */
function aboutDeeds({ settings, instanceId }: Turn): string | undefined {
  const { AGENDAMENTO_FLAG, AGENDAMENTO_COM_IA, NUMEROS_NOTIFICACAO, PALAVRA_CHAVE } = settings
  const words = AGENDAMENTO_FLAG && (AGENDAMENTO_COM_IA === false ? PALAVRA_CHAVE : wishToBook(instanceId))
  const hasStaff = NUMEROS_NOTIFICACAO.length > 0
  if (!words && !hasStaff) return undefined
  const facts = [
    `Você não ${words ? 'marca, muda nem cancela horários, nem ' : ''}anota ou reserva nada: nunca diga que fez isso.`,
    words && `Quem quer um horário escreve "${words}".`,
    hasStaff &&
      `Se ele pede, aceita ou conta algo que uma pessoa da loja precisa saber ou fazer, diga que vai avisar a equipe e escreva ${FOR_STAFF} logo depois dessa frase.`,
  ]
  return `[${facts.filter(Boolean).join(' ')}]`
}

const LONGEST_QUOTE = 1000

/** "Quero este" means what it quotes. */
function quotation(msg: WaMessage, attachments: Attachment[]): string | undefined {
  const quoted = quotedBy(msg)
  const { name, file } = (quoted && attachments.find(({ id }) => id === quoted.key.id)) ?? {}
  const words = quotedIn(msg)?.slice(0, LONGEST_QUOTE)
  const parts = [file && name, words && `"${words}"`].filter(Boolean)
  if (parts.length > 0) return `[Em resposta a: ${parts.join(', ')}]`
  return name && `[Em resposta a: ${name}, que você não consegue abrir]`
}

/** "Ainda está disponível?" is about the advertisement that the customer sees. */
function page(msg: WaMessage, words: string): string | undefined {
  const shown = pageShownIn(msg)?.slice(0, LONGEST_QUOTE)
  if (shown) return `[O cliente fala desta página: "${shown}"]`
  return /https?:\/\/|www\./i.test(words) ? '[Você não abre links: não diga o que há neles.]' : undefined
}

function mark({ name, file, failure }: Attachment): string {
  if (file) return `[Arquivo: ${name}]`
  if (failure) return `[Arquivo que não abriu: ${name}. O cliente já sabe disso.]`
  return `[Arquivo que você não consegue abrir: ${name}. Diga isso ao cliente.]`
}
