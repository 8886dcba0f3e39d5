import { isUtf8 } from 'node:buffer'
import { readFile } from 'node:fs/promises'
import { told } from '../../../shared/told.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { settings } from '../../state.ts'
import { patience, within } from '../llm/index.ts'
import { documentReaders } from '../media/index.ts'
import { inProcess } from '../util/index.ts'
import { generateAudioResponseT, generateImageResponseT } from './media.ts'
import { failWithReason, prompts } from './texts.ts'

/** Hears how much is done, from 0 to 1. */
export type Tell = (share: number) => void

interface TrainingFile {
  path: string
  instanceId: string
  tell: Tell
}

interface Kind {
  /** Tells the model what to do with the text. */
  prompt: string
  textOf(file: TrainingFile): Promise<string>
}

const LONGEST_READING_MS = 5 * MINUTE_MS

const document = (reader: string, prompt: string): Kind => ({
  prompt,
  async textOf({ path, tell }) {
    const content = await open(path)
    return inProcess<string>(reader, content, { tell, longestMs: LONGEST_READING_MS }).catch(cause => {
      throw new Error(told.unreadable, { cause })
    })
  },
})

const media = (read: typeof generateImageResponseT, prompt: string): Kind => ({
  prompt,
  async textOf({ path, instanceId }) {
    await open(path)
    const aiSelected = settings.get(instanceId)!.AI_SELECTED
    const asked = within(patience.training, () => read({ imagemPath: path, aiSelected, instanceId }))
    return asked.catch(failWithReason)
  },
})

const picture = media(generateImageResponseT, prompts.picture)
const sheet = document(documentReaders.sheet, prompts.sheet)

/** The files with which the owner can train the assistant, by the ending of their names. */
export const kinds: Record<string, Kind> = {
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

/** A text has hardly any signs that nobody writes. From bytes that are none, a model makes something up. */
export function isText(text: string): boolean {
  const sample = text.slice(0, SAMPLE)
  const strange = sample.match(/[^\P{Cc}\s]|[\p{Co}\p{Cn}\ufffd]/gu) ?? []
  return strange.length <= sample.length / 20
}
