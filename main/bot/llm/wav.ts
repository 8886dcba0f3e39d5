const HEADER_BYTES = 44

/** Makes a WAV file of bare PCM samples. */
export function addWavHeader(data: Buffer, sampleRate: number, bitsPerSample: number, channels: number): Buffer {
  const bytesPerFrame = (channels * bitsPerSample) / 8
  const header = Buffer.alloc(HEADER_BYTES)
  header.write('RIFF', 0)
  header.writeUInt32LE(data.length + HEADER_BYTES - 8, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(channels, 22)
  header.writeUInt32LE(sampleRate, 24)
  header.writeUInt32LE(Math.trunc(sampleRate * bytesPerFrame), 28)
  header.writeUInt16LE(Math.trunc(bytesPerFrame), 32)
  header.writeUInt16LE(bitsPerSample, 34)
  header.write('data', 36)
  header.writeUInt32LE(data.length, 40)
  return Buffer.concat([header, data])
}

/** Speech of a model as a WAV file: some give one, others bare samples, all of one form. */
export const speechAsWav = (sound: Buffer): Buffer =>
  sound.toString('latin1', 0, 4) === 'RIFF' ? sound : addWavHeader(sound, 24_000, 16, 1)
