import { createHash } from 'node:crypto'
import { crc32, deflateSync } from 'node:zlib'

const SIDE = 256

/** A PNG picture: a gradient in colours that belong to the description, which its title says. */
export function paint(description: string): Buffer {
  const [red, green, blue] = createHash('sha256').update(description).digest()
  const rows = Array.from({ length: SIDE }, (_, y) => [
    0,
    ...Array.from({ length: SIDE }, (_, x) => [red! ^ (x >> 2), green! ^ (y >> 2), blue! ^ ((x + y) >> 3)]).flat(),
  ])
  const header = Buffer.from([0, 0, SIDE >> 8, SIDE & 255, 0, 0, SIDE >> 8, SIDE & 255, 8, 2, 0, 0, 0])
  const pixels = deflateSync(Buffer.from(rows.flat()))
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('iTXt', Buffer.from(`Title\0\0\0\0\0${JSON.stringify({ says: description })}`)),
    chunk('IDAT', pixels),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function chunk(name: string, content: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name), content])
  const [length, checksum] = [content.length, crc32(body)].map(number => {
    const bytes = Buffer.alloc(4)
    bytes.writeUInt32BE(number)
    return bytes
  })
  return Buffer.concat([length!, body, checksum!])
}
