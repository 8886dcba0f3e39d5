import { execFileSync } from 'node:child_process'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import installed from '@ffmpeg-installer/ffmpeg'
import { expect, onTestFinished, test } from 'vitest'
import { speechAsMp3, speechAsWav, voiceNote } from '../../../simulator/services/audio.ts'
import { recordingFile } from './index.ts'

test.each([
  ['ogg', voiceNote('Oi')],
  ['mp3', speechAsMp3('Oi')],
  ['mp3', speechAsMp3('Oi').subarray(speechAsMp3('Oi').indexOf('\xff\xf3', 0, 'latin1'))],
  ['wav', speechAsWav('Oi')],
])('a recording goes by what it is: %s', async (format, recording) => {
  const file = await recordingFile(recording, ['ogg', 'mp3', 'wav'])
  expect(file).toMatchObject({ name: `audio.${format}`, type: `audio/${format}`, size: recording.length })
})

test('what a service does not know is converted, however long it is', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'sounds-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const [source, phone] = [join(folder, 'speech.wav'), join(folder, 'phone.m4a')]
  await writeFile(source, speechAsWav('Bom dia! '.repeat(300)))
  execFileSync(installed.path, ['-loglevel', 'error', '-i', source, phone])
  const recording = await readFile(phone)
  expect(await recordingFile(recording, ['m4a'])).toMatchObject({ name: 'audio.m4a', size: recording.length })
  const { name, size } = await recordingFile(recording, ['ogg', 'wav'])
  expect(name).toBe('audio.wav')
  expect(size / 32_000).toBeCloseTo(180, 0)
})

test('what is no sound is sent to nobody', async () => {
  await expect(recordingFile(Buffer.from('#EXTM3U\nhttp://192.168.0.1/'), ['ogg'])).rejects.toThrow('não é um áudio')
})
