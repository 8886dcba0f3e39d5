/*
 * Checks the bars of a voice note on recordings built in memory, one that grows louder and one
 * that is silent.
 */
import { expect, test } from 'vitest'
import { waveformOf } from './waveform.ts'

/** A recording with one sample for each loudness. */
function wavOf(loudness: number[]): Buffer {
  const wav = Buffer.alloc(44 + loudness.length * 2)
  loudness.forEach((sample, index) => {
    wav.writeInt16LE(index % 2 ? sample : -sample, 44 + index * 2)
  })
  return wav
}

test('a voice note is drawn as loud as it is, the loudest part at the top', () => {
  // Each bar gets 100 samples of one loudness, so bar 1 becomes round(100 / 63) = 2 and bar 63
  // becomes 100.
  const rising = Array.from({ length: 6400 }, (_, sample) => Math.floor(sample / 100) * 100)
  const waveform = waveformOf(wavOf(rising))
  expect([...waveform]).toEqual(Array.from({ length: 64 }, (_, bar) => Math.round((bar * 100) / 63)))
  expect(waveformOf(wavOf(Array(640).fill(0)))).toEqual(new Uint8Array(64))
})
