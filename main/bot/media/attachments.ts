import type { WaMessage } from '../../../shared/whatsapp.ts'
import type { Engine, GivenFile } from '../llm/index.ts'
import { FileTooLarge } from '../util/index.ts'
import { bringsFile, isReadable, partOf } from './content.ts'
import { scanIn, wordsIn } from './documents.ts'
import { bytesOf, download, whenThereIsRoom } from './download.ts'
import { type FileKind, kindOf } from './kinds.ts'

/** What has come with a customer's message. */
export interface Attachment {
  /** The message's. */
  id?: string | null
  /** How the model hears of it. */
  name: string
  /** What the model gets of it; nothing of what nobody here can open. */
  file?: GivenFile
  /** Why it did not open although it should have: the customer hears of that. */
  failure?: unknown
}

type Reads = NonNullable<Engine['reads']>

/**
 * Opens what has come with a customer's messages as soon as there is memory for it, and holds it until the work is done.
 * `reads` tells what the engine looks at itself.
 */
export async function withAttachments<T>(
  msgs: WaMessage[],
  reads: Reads = {},
  work: (attachments: Attachment[]) => Promise<T>,
): Promise<T> {
  const all = msgs.filter(bringsFile)
  if (all.length === 0) return work([])
  const fitting = fittingTogether(all)
  return whenThereIsRoom(fitting, async () => {
    const attachments: Attachment[] = []
    // One after the other, so that the documents of other chats are read in between.
    for (const [place, msg] of all.entries()) {
      const name = nameOf(msg, place + 1)
      const { file, failure } = fitting.includes(msg) ? await open(msg, name, reads) : { failure: new FileTooLarge() }
      attachments.push({ id: msg.key.id, name, file, failure })
    }
    return work(attachments)
  })
}

/** What one request holds. */
const MOST_BYTES = 50 * 2 ** 20

function fittingTogether(msgs: WaMessage[]): WaMessage[] {
  let bytes = 0
  return msgs.filter(msg => {
    const isFitting = bytes + bytesOf(msg) <= MOST_BYTES
    if (isFitting) bytes += bytesOf(msg)
    return isFitting
  })
}

function nameOf(msg: WaMessage, number: number): string {
  if (partOf(msg, 'imageMessage')) return `imagem ${number}`
  return partOf(msg, 'documentMessage')?.fileName || `${partOf(msg, 'videoMessage') ? 'vídeo' : 'documento'} ${number}`
}

async function open(msg: WaMessage, name: string, reads: Reads): Promise<Pick<Attachment, 'file' | 'failure'>> {
  if (partOf(msg, 'videoMessage') && !reads.video) return {}
  try {
    const content = await download(msg)
    const kind = kindOf(content)
    if (!kind && isReadable(msg)) throw new Error('O arquivo não é o que diz ser')
    return { file: kind && (await give(kind, { name, content }, reads)) }
  } catch (failure) {
    console.warn(`📎 O cliente enviou algo que não abre (${name}):`, failure)
    return { failure }
  }
}

async function give(
  kind: FileKind,
  file: { name: string; content: Buffer },
  reads: Reads,
): Promise<GivenFile | undefined> {
  if (kind === 'docx' || kind === 'sheet' || (kind === 'pdf' && !reads.pdf)) {
    const text = await wordsIn(kind, file.content)
    if (text) return { kind: 'text', name: file.name, text }
    const scan = kind === 'pdf' && scanIn(file.content)
    if (!scan) throw new Error('O documento não tem texto')
    return give('picture', { name: `${file.name}, primeira página`, content: scan }, reads)
  }
  const mostBytes = reads[kind]
  if (mostBytes && file.content.length > mostBytes) throw new FileTooLarge()
  return mostBytes ? { kind, ...file } : undefined
}
