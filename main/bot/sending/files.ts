import { statSync } from 'node:fs'
import { basename, extname } from 'node:path'
import type { AnyMessageContent } from 'baileys'
import { lookup } from 'mime-types'
import { type Manner, post, type Recipient } from './post.ts'

interface FileToSend extends Manner {
  filePath: string
  relatedMessage?: string
}

/** Sends a file with the text that belongs to it. Whether the file went out. */
export async function sendFile(to: Recipient, { filePath, relatedMessage = '', ...manner }: FileToSend) {
  let isSent = false
  try {
    for (const [label, content, words] of messagesFor(filePath, relatedMessage)) {
      if (!(await post(to, { ...manner, content, words }))) break
      console.log(`📎 ${label}`)
      isSent = true
    }
  } catch (error) {
    console.error('❌ Erro ao enviar o arquivo:', (error as Error).message)
  }
  return isSent
}

/** Pictures and videos carry their text; a document is followed by it. */
function* messagesFor(
  path: string,
  text: string,
): Generator<[label: string, content: AnyMessageContent, words: string]> {
  const mimetype = typeOf(path)
  const file = { url: path }
  const extension = extname(path).toLowerCase()
  const fileName = basename(path)
  if (['.jpg', '.jpeg', '.png'].includes(extension)) {
    yield ['Imagem enviada', { image: file, caption: text }, `${fileName} ${text}`]
  } else if (extension === '.mp4') {
    yield ['Vídeo enviado', { video: file, caption: text }, `${fileName} ${text}`]
  } else {
    yield ['Documento enviado', { document: file, mimetype, fileName }, fileName]
    if (text) yield [`Texto enviado: ${text}`, { text }, text]
  }
}

const LARGEST_FILE_BYTES = 16 * 1024 * 1024

/** Raises what stands against sending the file. */
function typeOf(filePath: string): string {
  const entry = statSync(filePath, { throwIfNoEntry: false })
  if (!entry) throw new Error('o arquivo não foi encontrado')
  if (entry.size > LARGEST_FILE_BYTES) throw new Error('o arquivo passa do tamanho permitido, 16 MB')
  const mimetype = lookup(extname(filePath))
  if (!mimetype) throw new Error('o tipo do arquivo não pôde ser determinado')
  return mimetype
}
