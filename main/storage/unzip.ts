import { createWriteStream } from 'node:fs'
import { mkdir, statfs } from 'node:fs/promises'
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

/** Many files at once take hardly longer than one, which waits for the disk and on Windows for a virus scanner. */
const FILES_AT_ONCE = 32

/** Unpacks what the archive holds below `root`, such as "instance/"; what would lead out of the folder is left out. */
export async function unzip(
  path: string,
  root: string,
  folder: string,
  advance: (bytes: number) => void = () => {},
): Promise<void> {
  const underWay: Promise<void>[] = []
  const failures: unknown[] = []
  try {
    for await (const { name, entry, archive } of entriesOf(path)) {
      const place = join(folder, name.slice(root.length))
      if (name.startsWith(root) && `${place}${sep}`.startsWith(`${folder}${sep}`)) {
        await mkdir(name.endsWith('/') ? place : dirname(place), { recursive: true, mode: 0o700 })
        if (!name.endsWith('/')) {
          const file = unzipFile(archive, entry, place, advance)
          underWay.push(file.catch(error => void failures.push(error)))
        }
      }
      advance(BYTES_PER_FILE)
      if (underWay.length === FILES_AT_ONCE) await Promise.all(underWay.splice(0))
      if (failures.length > 0) break
    }
  } finally {
    // The folder is left alone from here on, also after a failure.
    await Promise.all(underWay)
  }
  if (failures.length > 0) throw failures[0]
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
  await pipeline(await archive.openReadStreamPromise(entry), checked, createWriteStream(place, { mode, flush: true }))
}
