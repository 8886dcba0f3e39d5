const BARS = 64
const HIGHEST = 100
const HEADER_LENGTH = 44
const BYTES_PER_SAMPLE = 2

/** The loudness of a recording from its beginning to its end, as phones draw it: 64 bars, the loudest one 100 high. */
export function waveformOf(wav: Buffer): Uint8Array {
  const samples = Math.floor((wav.length - HEADER_LENGTH) / BYTES_PER_SAMPLE)
  const loudness = new Float64Array(BARS)
  for (let sample = 0; sample < samples; sample++) {
    const bar = Math.floor((sample * BARS) / samples)
    loudness[bar]! += Math.abs(wav.readInt16LE(HEADER_LENGTH + sample * BYTES_PER_SAMPLE))
  }
  const loudest = Math.max(...loudness) || 1
  return Uint8Array.from(loudness, sum => Math.round((sum / loudest) * HIGHEST))
}
