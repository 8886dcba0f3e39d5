import { standardText } from '../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { note, told, untoldIn } from '../chat/index.ts'
import { apologyFor, completeEngine, type Engine, engineNamed, getHandler, patiently } from '../llm/index.ts'
import { type Attachment, contactsIn, isPdf, isSheet, withAttachments } from '../media/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { questionOf } from './question.ts'
import { sheetPreview } from './texts.ts'

/** Answers with the account's engine, in writing or by voice. A turn that the engine fails brings one apology. */
export const reply: Stage = async turn => {
  if (await showsContacts(turn)) return true
  const pdfs = await leavesPdfs(turn)
  const msgs = turn.heard.map(({ msg }) => msg).filter(msg => !pdfs.includes(msg))
  const byVoice = isSpoken(turn)
  const engine = engineFor(turn.settings, byVoice)
  try {
    const answer = await withAttachments(msgs, engine.reads, attachments => answerTo(turn, engine, attachments))
    console.log(`💬 Resposta do modelo para ${turn.chatId}:`, answer)
    if (answer) await (byVoice ? turn.speak(answer, turn.msg.key.id) : turn.answer(answer))
  } catch (error) {
    const apology = apologyFor(turn.instanceId, error, turn.text ? 'answer' : unreadIn(turn))
    if (apology) await turn.say(apology)
    throw error
  }
  return true
}

/** Answers a list of contacts, such as one for a campaign, with a look at it. */
async function showsContacts(turn: Turn): Promise<boolean> {
  const sheet = turn.heard.map(({ msg }) => msg).find(isSheet)
  // One that cannot be read is the model's to answer.
  const numbers = sheet ? await contactsIn(sheet).catch(() => []) : []
  return numbers.length > 0 && turn.say(sheetPreview(turn.instanceId, numbers))
}

/** Answers PDFs as the owner wants it, where no model is to read them. */
async function leavesPdfs({ heard, settings, ...turn }: Turn) {
  const pdfs = settings.RESPOSTA_FIXA_PDF === 'habilitada' ? heard.map(({ msg }) => msg).filter(isPdf) : []
  const text = settings.MENSAGEM_RESPOSTA_FIXA_PDF || standardText('MENSAGEM_RESPOSTA_FIXA_PDF', settings.LANG)
  if (pdfs.length > 0) await turn.say(text)
  return pdfs
}

type Answering = Pick<Engine, 'reads' | 'reply'>

function engineFor({ AI_SELECTED }: InstanceSettings, byVoice: boolean): Answering {
  if (!byVoice) return { reads: engineNamed(AI_SELECTED).reads, reply: getHandler(AI_SELECTED) }
  const { reads, replyToVoice } = completeEngine(AI_SELECTED)
  return { reads, reply: replyToVoice }
}

/** Whether the owner wants the answer spoken: to all messages, or where one of them is a voice note. */
function isSpoken({ heard, settings }: Turn): boolean {
  if (settings.RESPONDER_AUDIO_POR_VOZ !== 'habilitada') return false
  return settings.RESPONDER_APENAS_AUDIO_COM_AUDIO === 'desabilitada' || heard.some(({ isVoiceNote }) => isVoiceNote)
}

/** Has the engine answer what could be read of the turn, files and all, in one request. */
async function answerTo(turn: Turn, engine: Answering, attachments: Attachment[]): Promise<string | undefined> {
  const { instanceId, chatId } = turn
  const readable = attachments.filter(({ failure }) => !failure)
  const failures = [...turn.heard, ...attachments].flatMap(({ failure }) => failure ?? [])
  if (!turn.text.trim() && readable.length === 0) throw failures[0] ?? new Error('A mensagem não diz nada')
  const apologies = failures.flatMap(failure => apologyFor(instanceId, failure, unreadIn(turn)) ?? [])
  for (const apology of new Set(apologies)) await turn.say(apology)
  const untold = untoldIn(turn)
  const currentMessage = questionOf(turn, readable)
  const files = readable.flatMap(({ file }) => file ?? [])
  const answer = await patiently(() => engine.reply({ currentMessage, files, chatId, instanceId }))
  told(turn, untold)
  if (files.length > 0) keepExchange(turn, files, answer)
  return answer
}

/** What a customer hears about where something in his turn could not be read. */
const unreadIn = ({ heard }: Turn) => (heard.some(({ failure }) => failure) ? 'voiceNote' : 'file')

/** The services keep nothing of an exchange with files, which would be charged again with every later message. */
function keepExchange(turn: Turn, files: { name: string }[], answer = ''): void {
  const names = files.map(({ name }) => `[${name}]`)
  note(turn, 'customer', [turn.typedText, ...names].filter(Boolean).join(' '))
  note(turn, 'shop', answer)
}
