import { createWriteStream } from 'node:fs'
import { mkdir, open, statfs } from 'node:fs/promises'
import { dirname, join, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { crc32 } from 'node:zlib'
import type { Entry, ZipFile } from 'yauzl'
import { BYTES_PER_FILE } from './progress.ts'

export async function hasRoomFor(folder: string, bytes: number): Promise<boolean> {
  const { bavail, bsize } = await statfs(folder)
  return bytes <= bavail * bsize
}

export async function* entriesOf(path: string): AsyncGenerator<{ name: string; entry: Entry; archive: ZipFile }> {
  const { getFileNameLowLevel, openPromise } = await import('yauzl')
  // With decoded names the library would end at the first unsafe one.
  const archive = await openPromise(path, { decodeStrings: false })
  for await (const entry of archive.eachEntry()) {
    const name = getFileNameLowLevel(entry.generalPurposeBitFlag, entry.fileNameRaw, entry.extraFields, false)
    yield { name, entry, archive }
  }
}

/** Unpacks what the archive holds below `root`, such as "instance/"; what would lead out of the folder is left out. */
export async function unzip(
  path: string,
  root: string,
  folder: string,
  advance: (bytes: number) => void = () => {},
): Promise<void> {
  const files: string[] = []
  for await (const { name, entry, archive } of entriesOf(path)) {
    const place = join(folder, name.slice(root.length))
    if (name.startsWith(root) && `${place}${sep}`.startsWith(`${folder}${sep}`)) {
      await mkdir(name.endsWith('/') ? place : dirname(place), { recursive: true, mode: 0o700 })
      if (!name.endsWith('/')) {
        await unzipFile(archive, entry, place, advance)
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

async function unzipFile(archive: ZipFile, entry: Entry, place: string, advance: (bytes: number) => void) {
  async function* checked(content: AsyncIterable<Buffer>) {
    let sum = 0
    for await (const piece of content) {
      sum = crc32(piece, sum)
      advance(piece.length)
      yield piece
    }
    if (sum !== entry.crc32) throw new Error('O arquivo está danificado.')
  }
  // A program stays one.
  const mode = (entry.externalFileAttributes >>> 16) & 0o100 ? 0o700 : 0o600
  await pipeline(await archive.openReadStreamPromise(entry), checked, createWriteStream(place, { mode }))
}
