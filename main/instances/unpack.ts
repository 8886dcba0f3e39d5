import { createWriteStream } from 'node:fs'
import { mkdir, open, stat, statfs } from 'node:fs/promises'
import { dirname, join, sep } from 'node:path'
import { text } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { crc32 } from 'node:zlib'
import type { Entry, ZipFile } from 'yauzl'
import type { BackupMetadata } from '../../shared/channels.ts'
import { Refusal } from './outcome.ts'
import { BYTES_PER_FILE, progressOf } from './progress.ts'

/** What is known of an archive before it is unpacked. */
export interface Survey {
  metadata: BackupMetadata
  /** Files and folders. */
  entries: number
  /** What they take on the disk. */
  bytes: number
}

const LARGEST_METADATA = 1_000_000
/** An archive that unpacks to more than this and to a hundred times its own size was made to fill the disk. */
const HARMLESS_BYTES = 100_000_000
const MOST_GROWTH = 100

export async function survey(path: string): Promise<Survey> {
  let metadata: BackupMetadata | undefined
  let entries = 0
  let bytes = 0
  for await (const { name, entry, archive } of entriesOf(path)) {
    entries += 1
    bytes += entry.uncompressedSize
    if (name === 'backup-info.json' && !metadata && entry.uncompressedSize <= LARGEST_METADATA) {
      metadata = JSON.parse(await text(await archive.openReadStreamPromise(entry)))
    }
  }
  const isBomb = bytes > HARMLESS_BYTES && bytes > MOST_GROWTH * (await stat(path)).size
  if (!metadata || isBomb) throw new Refusal('O arquivo não é um backup válido.')
  return { metadata, entries, bytes }
}

/** Unpacks the instance's files into a folder; what would lead out of it is left out. */
export async function unpack(
  path: string,
  folder: string,
  { entries, bytes }: Survey,
  tell: (share: number) => void,
): Promise<void> {
  const { bavail, bsize } = await statfs(folder)
  if (bytes > bavail * bsize) throw new Refusal('Não há espaço suficiente no disco para restaurar o backup.')
  const advance = progressOf(bytes + entries * BYTES_PER_FILE, tell)
  const files: string[] = []
  for await (const { name, entry, archive } of entriesOf(path)) {
    const place = join(folder, name.slice('instance/'.length))
    if (name.startsWith('instance/') && `${place}${sep}`.startsWith(`${folder}${sep}`)) {
      await mkdir(name.endsWith('/') ? place : dirname(place), { recursive: true, mode: 0o700 })
      if (!name.endsWith('/')) {
        await unpackFile(archive, entry, place, advance)
        files.push(place)
      }
    }
    advance(BYTES_PER_FILE)
  }
  await flush(files)
}

const FILES_AT_ONCE = 100

/** Has the disk hold the files before the old ones go. Many at once take it hardly longer than a single one. */
async function flush(files: string[]): Promise<void> {
  for (let first = 0; first < files.length; first += FILES_AT_ONCE) {
    await Promise.all(
      files.slice(first, first + FILES_AT_ONCE).map(async path => {
        await using file = await open(path, 'r+')
        await file.sync()
      }),
    )
  }
}

async function unpackFile(archive: ZipFile, entry: Entry, place: string, advance: (bytes: number) => void) {
  async function* checked(content: AsyncIterable<Buffer>) {
    let sum = 0
    for await (const piece of content) {
      sum = crc32(piece, sum)
      advance(piece.length)
      yield piece
    }
    if (sum !== entry.crc32) throw new Error('O arquivo de backup está danificado.')
  }
  await pipeline(await archive.openReadStreamPromise(entry), checked, createWriteStream(place, { mode: 0o600 }))
}

async function* entriesOf(path: string): AsyncGenerator<{ name: string; entry: Entry; archive: ZipFile }> {
  const { getFileNameLowLevel, openPromise } = await import('yauzl')
  // With decoded names the library would end at the first unsafe one.
  const archive = await openPromise(path, { decodeStrings: false })
  for await (const entry of archive.eachEntry()) {
    const name = getFileNameLowLevel(entry.generalPurposeBitFlag, entry.fileNameRaw, entry.extraFields, false)
    yield { name, entry, archive }
  }
}
