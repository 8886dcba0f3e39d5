import { expect, test } from 'vitest'
import { addWavHeader } from './wav.ts'

/** Reads the header field by field, as a player does. */
const fieldsOf = (file: Buffer) => ({
  tags: [0, 8, 12, 36].map(offset => file.toString('latin1', offset, offset + 4)).join('|'),
  sizes: [4, 16, 40].map(offset => file.readUInt32LE(offset)),
  format: file.readUInt16LE(20),
  channels: file.readUInt16LE(22),
  rates: [24, 28].map(offset => file.readUInt32LE(offset)),
  bytesPerFrame: file.readUInt16LE(32),
  bits: file.readUInt16LE(34),
})

test.each([
  [48_000, 24_000, 16, 1, { sizes: [48_036, 16, 48_000], rates: [24_000, 48_000], bytesPerFrame: 2 }],
  [3, 44_100, 16, 2, { sizes: [39, 16, 3], rates: [44_100, 176_400], bytesPerFrame: 4 }],
  [0, 24_001, 12, 1, { sizes: [36, 16, 0], rates: [24_001, 36_001], bytesPerFrame: 1 }],
])('%d bytes of samples at %d Hz, %d bits, channels: %d', (size, rate, bits, channels, expected) => {
  const samples = Buffer.alloc(size, 7)
  const file = addWavHeader(samples, rate, bits, channels)
  expect(fieldsOf(file)).toEqual({ tags: 'RIFF|WAVE|fmt |data', format: 1, bits, channels, ...expected })
  expect(file.subarray(44)).toEqual(samples)
})
