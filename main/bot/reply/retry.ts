import { type Engine, type GivenFile, patiently, withoutNote } from '../llm/index.ts'
import { type Attachment, wordsIn } from '../media/index.ts'
import type { Turn } from '../turn.ts'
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
): Promise<string | undefined> {
  const { instanceId, chatId } = turn
  const currentMessage = questionOf(turn, attachments)
  const files = attachments.flatMap(({ file }) => file ?? [])
  const request = () => ask({ currentMessage, files, chatId, instanceId })
  if (files.length === 0) return patiently(request)
  const [answered, words] = await Promise.all([
    patiently(async () => {
      const text = await request()
      return text === undefined ? undefined : withoutNote(text)
    }),
    Promise.all(files.map(beginningOf)),
  ])
  if (!answered) return undefined
  const { answer, note } = answered
  const said = [currentMessage, ...words, note && `[Os arquivos mostram]\n${note}`].filter(Boolean).join('\n')
  rememberExchange?.({ said, answer, chatId, instanceId })
  return answer
}

const MOST_KEPT_LETTERS = 4000

/** How a document begins, in words; nothing of a scan or a picture. */
async function beginningOf(file: GivenFile): Promise<string | undefined> {
  try {
    const text = file.kind === 'text' ? file.text : file.kind === 'pdf' && (await wordsIn('pdf', file.content))
    return text ? `["${file.name}" diz]\n${text.slice(0, MOST_KEPT_LETTERS)}` : undefined
  } catch (error) {
    console.log('📄 O texto do PDF não pôde ser guardado:', (error as Error).message)
    return undefined
  }
}
