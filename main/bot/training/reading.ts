import { isUtf8 } from 'node:buffer'
import { readFile } from 'node:fs/promises'
import { extname } from 'node:path'
import { told } from '../../../shared/told.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { ownersLanguage } from '../../shell/index.ts'
import { settings } from '../../state.ts'
import { engineNamed, findTrouble } from '../llm/index.ts'
import { documentReaders, generateAudioResponseT, generateImageResponseT } from '../media/index.ts'
import { inProcess, roomFor } from '../util/index.ts'
import { checkLength } from './instructions.ts'
import { partsOf } from './parts.ts'
import { prompts, troubles } from './texts.ts'

type Tell = (share: number) => void

interface TrainingFile {
  path: string
  instanceId: string
  tell: Tell
}

interface Kind {
  prompt: string
  textOf(file: TrainingFile): Promise<string>
}

const LONGEST_READING_MS = 5 * MINUTE_MS

const document = (reader: string, prompt: string): Kind => ({
  prompt,
  async textOf({ path, tell }) {
    const content = await open(path)
    return inProcess<string>(reader, content, { tell, longestMs: LONGEST_READING_MS }).catch(error => {
      throw new Error(isLocked(content, error) ? told.locked : told.unreadable, { cause: error })
    })
  },
})

/** Office keeps what it has locked in a part of this name. */
const lockedPart = Buffer.from('EncryptedPackage', 'utf16le')

const isLocked = (content: Buffer, { message }: Error) => content.includes(lockedPart) || /password/i.test(message)

const media = (read: typeof generateImageResponseT, prompt: string): Kind => ({
  prompt,
  async textOf({ path, instanceId }) {
    await open(path)
    const aiSelected = settings.get(instanceId)!.AI_SELECTED
    return read({ imagemPath: path, aiSelected, instanceId }).catch(error => failWithReason(instanceId, error))
  },
})

const picture = media(generateImageResponseT, prompts.picture)
const sheet = document(documentReaders.sheet, prompts.sheet)

const kinds: Record<string, Kind> = {
  '.pdf': document(documentReaders.pdf, prompts.pdf),
  '.docx': document(documentReaders.docx, prompts.docx),
  '.txt': { prompt: prompts.text, textOf: async ({ path }) => decode(await open(path)) },
  '.png': picture,
  '.jpg': picture,
  '.jpeg': picture,
  '.wav': media(generateAudioResponseT, prompts.recording),
  '.xls': sheet,
  '.xlsx': sheet,
}

async function open(path: string): Promise<Buffer> {
  const content = await readFile(path).catch(error => {
    throw new Error(told.noAccess, { cause: error })
  })
  if (content.length === 0) throw new Error(told.empty)
  return content
}

/** Editors on Windows also write UTF-16, and older ones the letters of its Western code page. */
function decode(content: Buffer): string {
  const isWide = content[0] === 0xff && content[1] === 0xfe
  return new TextDecoder(isWide ? 'utf-16le' : isUtf8(content) ? 'utf-8' : 'windows-1252').decode(content)
}

const SAMPLE = 10_000

/** Whether hardly any signs are there that nobody writes: a model makes something up from bytes that are no text. */
function isText(text: string): boolean {
  const sample = text.slice(0, SAMPLE)
  const strange = sample.match(/[^\P{Cc}\s]|[\p{Co}\p{Cn}\ufffd]/gu) ?? []
  return strange.length <= sample.length / 20
}

/** What a file says, put in order by the account's assistant. Tells how much is done, from 0 to 1. */
export async function readTrainingFile(path: string, instanceId: string, tell: Tell): Promise<string> {
  if (!path) throw new Error(told.noPath)
  console.log('📚 Lendo o arquivo de treinamento:', path)
  try {
    const extension = extname(path).toLowerCase()
    const kind = kinds[extension]
    if (!kind) throw new Error(told.unknownKind)
    const text = await kind.textOf({ path, instanceId, tell: share => tell(share / 2) })
    console.log(`📚 Texto do arquivo: ${text.length} caracteres`)
    if (extension === '.pdf' && !text.trim()) return (await ownersLanguage())(told.pdfWithoutText)
    // A model that gets nothing to put in order invents something.
    if (!text.trim()) throw new Error(told.empty)
    if (!isText(text)) throw new Error(told.noText)
    checkLength(text)
    return await putInOrder(text, kind.prompt, instanceId, share => tell((1 + share) / 2))
  } catch (error) {
    console.error('❌ Erro ao ler o arquivo de treinamento:', error)
    throw error
  }
}

const AT_ONCE = 4

/** A model loses what stands in the middle of a long text, so it gets one part after another. */
async function putInOrder(text: string, prompt: string, instanceId: string, tell: Tell): Promise<string> {
  const { ask } = engineNamed(settings.get(instanceId)!.AI_SELECTED)
  const parts = partsOf(text)
  const room = roomFor(AT_ONCE)
  let done = 0
  let hasFailed = false
  tell(0)
  const answers = parts.map(text =>
    room(1, async () => {
      if (hasFailed) return ''
      const answer = await ask?.({ instanceId, instructions: prompt, text }).catch(error => {
        hasFailed = true
        return failWithReason(instanceId, error)
      })
      if (!answer) return failWithReason(instanceId)
      tell(++done / parts.length)
      return answer
    }),
  )
  return (await Promise.all(answers)).join('\n\n')
}

async function failWithReason(instanceId: string, cause?: unknown): Promise<never> {
  const trouble = await findTrouble(instanceId)
  throw new Error(trouble ? troubles[trouble] : told.noAnswer, { cause })
}
