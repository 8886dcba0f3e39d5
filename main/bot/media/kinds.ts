import type { SeenFile } from '../llm/index.ts'
import { type Format, formatOf } from '../util/index.ts'
import type { DocumentKind } from './documents.ts'

export type FileKind = SeenFile['kind'] | DocumentKind

const kinds: Partial<Record<Format, FileKind>> = {
  jpeg: 'picture',
  png: 'picture',
  webp: 'picture',
  gif: 'picture',
  heic: 'picture',
  m4a: 'video',
  webm: 'video',
  pdf: 'pdf',
}

/** The names of the parts of which Office's files consist. */
const parts: [name: Buffer, FileKind][] = [
  [Buffer.from('word/document.xml'), 'docx'],
  [Buffer.from('xl/'), 'sheet'],
  [Buffer.from('Workbook', 'utf16le'), 'sheet'],
]

/** The kind of a file by its bytes, since its name may be wrong. Nothing for one that nobody here reads. */
export function kindOf(content: Buffer): FileKind | undefined {
  const format = formatOf(content)
  const isPacked = format === 'zip' || format === 'cfb'
  return isPacked ? parts.find(([name]) => content.includes(name))?.[1] : format && kinds[format]
}
