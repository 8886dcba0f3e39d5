import { expect, test } from 'vitest'
import type { AiEngine } from '../../../shared/settings.ts'
import { completeEngine, engineNamed, getHandler } from './engines.ts'

test.each<[AiEngine, writer: AiEngine, speaker: AiEngine]>([
  ['GPT', 'GPT', 'GPT'],
  ['GEMINI', 'GEMINI', 'GEMINI'],
  ['GROK', 'GROK', 'GPT'],
  ['Ondrix', 'GPT', 'GPT'],
])(
  'where %s is selected, a voice note is answered in the words of %s with the voice of %s',
  (name, writer, speaker) => {
    const engine = completeEngine(name)
    expect(engine.replyToVoice).toBe(engineNamed(writer).replyToVoice)
    expect(engine.speak).toBe(engineNamed(speaker).speak)
  },
)

test('a chat is answered by the engine of that name, in capitals or not', () => {
  expect(getHandler('ONDRIX')).toBe(engineNamed('Ondrix').reply)
  expect(getHandler('gpt')).toBe(engineNamed('GPT').reply)
  for (const name of ['', 'GPT ']) expect(() => getHandler(name)).toThrow(`'${name}'`)
})
