import type { WaMessage } from '../../../shared/whatsapp.ts'
import type { Engine, GivenFile } from '../llm/index.ts'
import { FileTooDemanding, FileTooLarge, inOneLine, withoutMarks } from '../util/index.ts'
import { partOf } from './content.ts'
import { wordsIn } from './documents.ts'
import { download, whenThereIsRoom } from './download.ts'
import { bringsFile } from './files.ts'
import { kindOf } from './kinds.ts'

/** A file that has come with a customer's message. */
export interface Attachment {
  /** The message's id. */
  id?: string | null
  /** The name by which the model hears of it. */
  name: string
  /** The file as the model gets it; nothing where the account's engine does not look at such files. */
  file?: GivenFile
  /** The reason why it did not open: the customer hears of that. */
  failure?: unknown
}

type Reads = NonNullable<Engine['reads']>

/** One request to a model holds no more. */
const MOST_BYTES = 50 * 2 ** 20

/**
 * Opens the files of a customer's messages as soon as there is memory for them, and holds them until the work is done.
 * `reads` names those that the engine looks at itself.
 */
export async function withAttachments<T>(
  msgs: WaMessage[],
  reads: Reads = {},
  work: (attachments: Attachment[]) => Promise<T>,
): Promise<T> {
  const brought = msgs.filter(bringsFile)
  return whenThereIsRoom(brought, async () => {
    const attachments: Attachment[] = []
    let bytesLeft = MOST_BYTES
    // One after the other, so that the documents of other chats are read in between.
    for (const [place, msg] of brought.entries()) {
      const name = nameOf(msg, place + 1)
      const { file, failure } = await open(msg, name, reads, bytesLeft)
      if (file && 'content' in file) bytesLeft -= file.content.length
      attachments.push({ id: msg.key.id, name, file, failure })
      // Everybody else's files wait meanwhile, so that one of this kind is the last.
      if (failure instanceof FileTooDemanding) break
    }
    return work(attachments)
  })
}

/** The end of a name tells the kind of its file. */
const MOST_LETTERS = 100

function nameOf(msg: WaMessage, number: number): string {
  if (partOf(msg, 'imageMessage')) return `imagem ${number}`
  const fileName = inOneLine(partOf(msg, 'documentMessage')?.fileName ?? '')
  return fileName.slice(-MOST_LETTERS) || `${partOf(msg, 'videoMessage') ? 'vídeo' : 'documento'} ${number}`
}

type Opened = Pick<Attachment, 'file' | 'failure'>

async function open(msg: WaMessage, name: string, reads: Reads, mostBytes: number): Promise<Opened> {
  if (partOf(msg, 'videoMessage') && !reads.video) return {}
  try {
    return { file: await give(name, await download(msg, mostBytes), reads) }
  } catch (failure) {
    console.warn(`📎 O cliente enviou algo que não abre (${name}):`, failure)
    return { failure }
  }
}

async function give(name: string, content: Buffer, reads: Reads): Promise<GivenFile | undefined> {
  const kind = kindOf(content)
  if (!kind) throw new Error('Ninguém aqui lê arquivos deste formato')
  if (kind === 'docx' || kind === 'sheet' || (kind === 'pdf' && !reads.pdf)) {
    const text = await wordsIn(kind, content)
    if (!text) throw new Error('O documento não tem texto')
    return { kind: 'text', name, text: withoutMarks(text) }
  }
  const mostBytes = reads[kind]
  if (mostBytes && content.length > mostBytes) throw new FileTooLarge()
  return mostBytes ? { kind, name, content } : undefined
}
