import { expect, test } from 'vitest'
import type { ScriptedAnswer } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'

test.each<[string, 'GPT' | 'GEMINI', ScriptedAnswer, pauses: number[]]>([
  ['after growing pauses', 'GPT', { status: 503 }, [1, 2, 4, 8]],
  ['as soon as the service likes', 'GPT', { status: 429, retryAfter: 20 }, [20, 20, 20, 20]],
  ['as soon as the service likes', 'GEMINI', { status: 429, retryAfter: 20 }, [20, 20, 20, 20]],
  ['never where that is too late for a customer', 'GPT', { status: 429, retryAfter: 600 }, []],
  ['never without balance', 'GEMINI', { status: 402 }, []],
])('what failed is asked again %s (%s)', async (_, engine, failure, pauses) => {
  const world = await createWorld({
    paired: false,
    settings: { OPENAI_KEY: 'key', GEMINI_KEY: 'key', GEMINI_MODEL: 'gemini-3.8-flash' },
    answers: [failure],
  })
  const { engineNamed } = await import('./index.ts')
  const answer = engineNamed(engine).ask!({ instanceId: 'default', instructions: 'Responda.', text: 'Oi' }).catch(
    () => undefined,
  )
  await world.passes('2m')
  await answer
  const times = world.models.requests.map(({ at }) => Math.floor(at.getTime() / 1000))
  expect(times.slice(1).map((time, index) => time - times[index]!)).toEqual(pauses)
})
