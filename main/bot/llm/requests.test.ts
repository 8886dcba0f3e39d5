import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { send } from './requests.ts'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-05-01') }))
afterEach(() => void vi.useRealTimers())

/** The models that are asked for, in order, when the first one is refused in this way. */
async function askedAfter(refusal: object, model: string): Promise<string[]> {
  const asked: string[] = []
  const post = async ({ model }: { model: string }) => {
    asked.push(model)
    if (asked.length === 1) throw Object.assign(new Error(), refusal)
  }
  await send({ model }, post).catch(() => {})
  return asked
}

/** Another one for each case, since a successor is remembered. */
const leaving = ['grok-beta', 'grok-2-1212', 'grok-2-latest', 'grok-3-beta', 'grok-3-fast-beta', 'grok-3-mini-beta']

test.each([
  [{ status: 404, message: 'The model `grok` does not exist or you do not have access to it.' }, true],
  [{ status: 400, message: 'Model not found: grok' }, true],
  [{ status: 410, message: 'The model grok was deprecated and is no longer accessible.' }, true],
  [{ status: 400, message: 'invalid model ID' }, true],
  [{ status: 404, message: 'Not here', code: 'model_not_found' }, true],
  [{ status: 503, message: 'The model is overloaded and not available now.' }, false],
])('%j makes way for the successor: %s', async (refusal, makesWay) => {
  expect((await askedAfter(refusal, leaving.pop()!)).slice(1)).toEqual(makesWay ? ['grok-4.3'] : [])
})

test('a service that refuses without end holds nobody up', async () => {
  const start = process.threadCpuUsage()
  expect(await askedAfter({ status: 404, message: 'model '.repeat(50_000) }, 'grok-3-mini-fast-beta')).toHaveLength(1)
  expect(process.threadCpuUsage(start).user).toBeLessThan(1_000_000)
})

test('from its last day on a model makes way whatever the service says, unless the key is refused', async () => {
  vi.setSystemTime('2026-05-15')
  const model = 'grok-3-mini-fast-beta'
  expect(await askedAfter({ status: 401, message: 'Wrong key' }, model)).toEqual([model])
  expect(await askedAfter({ status: 405, message: 'Method not allowed' }, model)).toEqual([model, 'grok-4.3'])
})

test('a key that may not use the largest model has each customer answered by the usual one', async () => {
  const refusal = { status: 403, message: 'Project has no access to model', code: 'model_not_found' }
  for (const _ of ['Ana', 'Bia']) {
    expect(await askedAfter(refusal, 'gpt-6.3-astra')).toEqual(['gpt-6.3-astra', 'gpt-6-luna'])
  }
  expect(await askedAfter(refusal, 'gpt-6-luna')).toEqual(['gpt-6-luna'])
})
