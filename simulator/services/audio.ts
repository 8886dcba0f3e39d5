import { readFileSync } from 'node:fs'
import { join } from 'node:path'

// Two seconds of humming each: in this world people and models hum, and the title of the recording says the words.
const [mp3, ogg] = ['hum.mp3', 'hum.ogg'].map(name => readFileSync(join(import.meta.dirname, name))) as [Buffer, Buffer]

const HUM_SECONDS = 2
const LETTERS_PER_SECOND = 15

const lasting = (text: string) => Math.ceil(text.length / LETTERS_PER_SECOND / HUM_SECONDS) || 1
const titleOf = (text: string) => JSON.stringify({ says: text })

/** Speech as an MP3 file with an ID3 title. */
export function speechAsMp3(text: string): Buffer {
  const title = Buffer.from(`\x03${titleOf(text)}`)
  const frame = Buffer.concat([Buffer.from('TIT2'), sevenBitBytes(title.length), Buffer.alloc(2), title])
  const tag = Buffer.concat([Buffer.from('ID3\x04\0\0'), sevenBitBytes(frame.length), frame])
  return Buffer.concat([tag, ...Array(lasting(text)).fill(mp3)])
}

const sevenBitBytes = (size: number) => Buffer.from([21, 14, 7, 0].map(shift => (size >> shift) & 127))

const PCM_RATE = 24_000

const hum = Int16Array.from({ length: HUM_SECONDS * PCM_RATE }, (_, index) => {
  const seconds = index / PCM_RATE
  return 8000 * Math.sin(2 * Math.PI * 160 * seconds) * Math.sin(4 * Math.PI * seconds) ** 2
})

/** Speech as bare samples: 16 bits, 24 kHz, one channel. They have no room for a title. */
export const speechAsPcm = (text: string): Buffer => Buffer.concat(Array(lasting(text)).fill(Buffer.from(hum.buffer)))

const METADATA_BYTES = 7600

/** Speech as a WAV file: the samples between a header and metadata on their origin, which are no sound. */
export function speechAsWav(text: string): Buffer {
  const format = Buffer.alloc(16)
  format.writeUInt32LE(0x1_0001)
  format.writeUInt32LE(PCM_RATE, 4)
  format.writeUInt32LE(2 * PCM_RATE, 8)
  format.writeUInt32LE(0x10_0002, 12)
  const title = Buffer.concat([Buffer.from('INFO'), riffChunk('INAM', Buffer.from(`${titleOf(text)}\0`))])
  const content = [
    Buffer.from('WAVE'),
    riffChunk('fmt ', format),
    riffChunk('data', speechAsPcm(text)),
    riffChunk('LIST', title),
    riffChunk('C2PA', Buffer.alloc(METADATA_BYTES, 'made by a model ')),
  ]
  return riffChunk('RIFF', Buffer.concat(content))
}

function riffChunk(name: string, content: Buffer): Buffer {
  const size = Buffer.alloc(4)
  size.writeUInt32LE(content.length)
  return Buffer.concat([Buffer.from(name), size, content, Buffer.alloc(content.length % 2)])
}

/** What a phone records when its owner says this: an Ogg/Opus file with the words in its title. */
export function voiceNote(text: string): Buffer {
  const [, tags, sound] = [...ogg.toString('latin1').matchAll(/OggS/g)].map(({ index }) => index)
  const vendor = lengthFirst('phone')
  const comments = Buffer.concat([
    Buffer.from('OpusTags'),
    vendor,
    Buffer.from([1, 0, 0, 0]),
    lengthFirst(`title=${titleOf(text)}`),
  ])
  return Buffer.concat([ogg.subarray(0, tags), oggPage(ogg.subarray(tags, tags! + 26), comments), ogg.subarray(sound)])
}

function lengthFirst(text: string): Buffer {
  const bytes = Buffer.from(text)
  const length = Buffer.alloc(4)
  length.writeUInt32LE(bytes.length)
  return Buffer.concat([length, bytes])
}

function oggPage(head: Buffer, packet: Buffer): Buffer {
  const segments = [...Array(Math.floor(packet.length / 255)).fill(255), packet.length % 255]
  const page = Buffer.concat([head, Buffer.from([segments.length, ...segments]), packet])
  page.writeUInt32LE(0, 22)
  page.writeUInt32LE(oggChecksum(page), 22)
  return page
}

function oggChecksum(page: Buffer): number {
  let sum = 0
  for (const byte of page) {
    sum ^= byte << 24
    for (let bit = 0; bit < 8; bit++) sum = (sum << 1) ^ (sum < 0 ? 0x04c11db7 : 0)
  }
  return sum >>> 0
}
