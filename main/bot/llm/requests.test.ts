import { expect, test } from 'vitest'
import { send } from './requests.ts'

/** The models that are asked for, in order, when the first one is refused in this way. */
async function askedAfter(refusal: object): Promise<string[]> {
  const asked: string[] = []
  const post = async ({ model }: { model: string }) => {
    asked.push(model)
    if (asked.length === 1) throw Object.assign(new Error(), refusal)
  }
  // Another model each time, since a successor is remembered.
  await send({ model: retired.pop()! }, post).catch(() => {})
  return asked
}

const retired = [
  'grok-3-fast',
  'grok-beta',
  'grok-2-1212',
  'grok-2-latest',
  'grok-3-beta',
  'grok-3-fast-beta',
  'grok-3-mini-beta',
]

test.each([
  [{ status: 404, message: 'The model `grok` does not exist or you do not have access to it.' }, true],
  [{ status: 400, message: 'Model not found: grok' }, true],
  [{ status: 410, message: 'The model grok was deprecated and is no longer accessible.' }, true],
  [{ status: 400, message: 'invalid model ID' }, true],
  [{ status: 404, message: 'Not here', code: 'model_not_found' }, true],
  [{ status: 503, message: 'The model is overloaded and not available now.' }, false],
])('%j makes way for the successor: %s', async (refusal, makesWay) => {
  expect((await askedAfter(refusal)).slice(1)).toEqual(makesWay ? ['grok-4.3'] : [])
})

test('a service that refuses without end holds nobody up', async () => {
  const start = process.threadCpuUsage()
  expect(await askedAfter({ status: 404, message: 'model '.repeat(50_000) })).toHaveLength(1)
  expect(process.threadCpuUsage(start).user).toBeLessThan(1_000_000)
})
