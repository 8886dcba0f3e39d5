import { type Engine, type GivenFile, patiently, withoutNote } from '../llm/index.ts'
import { type Attachment, wordsIn } from '../media/index.ts'
import type { Turn } from '../turn.ts'
import { type Said, withoutMark } from './for-staff.ts'
import { questionOf } from './question.ts'

/** An engine as it answers this turn, in writing or by voice. */
export interface Answering extends Pick<Engine, 'reads' | 'rememberExchange'> {
  ask: Engine['reply']
}

/** Asks the engine until it answers or has failed for good. Of files it keeps what may still be asked about. */
export async function retryRequest(
  turn: Turn,
  { ask, rememberExchange }: Answering,
  attachments: Attachment[],
): Promise<Said | undefined> {
  const { instanceId, chatId, failingSince } = turn
  const currentMessage = questionOf(turn, attachments)
  const files = attachments.flatMap(({ file }) => file ?? [])
  async function request(): Promise<Said | undefined> {
    const text = await ask({ currentMessage, files, chatId, instanceId })
    return text === undefined ? undefined : withoutMark(text)
  }
  if (files.length === 0) return patiently(request, failingSince)
  const [answered, beginnings] = await Promise.all([
    patiently(async () => {
      const said = await request()
      return said && { ...said, ...withoutNote(said.answer) }
    }, failingSince),
    beginningsOf(files),
  ])
  if (!answered) return undefined
  const { note, ...said } = answered
  const heard = [currentMessage, ...beginnings, note && `[Os arquivos mostram]\n${note}`].filter(Boolean).join('\n')
  rememberExchange?.({ said: heard, answer: said.answer, chatId, instanceId })
  return said
}

/** Every later message is charged for them. */
const MOST_KEPT_LETTERS = 4000

/** How the first documents begin, in words; nothing of scans and pictures. */
async function beginningsOf(files: GivenFile[]): Promise<string[]> {
  const beginnings: string[] = []
  let room = MOST_KEPT_LETTERS
  for (const file of files) {
    const text = room > 0 ? await textOf(file) : ''
    if (text) beginnings.push(`["${file.name}" diz]\n${text.slice(0, room)}`)
    room -= text.length
  }
  return beginnings
}

async function textOf(file: GivenFile): Promise<string> {
  if (file.kind === 'text') return file.text
  if (file.kind !== 'pdf') return ''
  return wordsIn('pdf', file.content).catch(error => {
    console.log('📄 O texto do PDF não pôde ser guardado:', (error as Error).message)
    return ''
  })
}
