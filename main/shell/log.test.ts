/*
 * Checks how logged values become text, which parts are masked as secrets, and what the captured
 * console prints and keeps in logsArray. serializeArgs gives one text for each argument. The spy
 * takes the place of console.error before log.ts loads, so it receives what captureConsole passes
 * on. Tests that capture the console put its four methods back afterwards.
 */
import { expect, test, vi } from 'vitest'
import { logsArray } from '../state.ts'
import { captureConsole, serializeArgs } from './log.ts'

// The console as it is when the module loads.
const printed = vi.hoisted(() => vi.spyOn(console, 'error').mockImplementation(() => {}))

/**
 * JSON cannot write an object that contains itself.
 */
const itself: Record<string, unknown> = {}
itself.self = itself
/**
 * An error with the request that caused it: status and code belong in the log, the header with the
 * key does not.
 */
const refused = Object.assign(new Error('401 wrong key'), {
  status: 401,
  code: 'invalid_api_key',
  request: { headers: { Authorization: 'Bearer sk-1' } },
})

// Inside objects the rules are those of JSON: undefined vanishes from an object and becomes null
// in a list. What JSON refuses, such as a cycle or a bigint, falls back to the plain text of the
// object, and one without a prototype has not even that. An error's own toJSON is passed over, as
// it could bring the request back.
test.each([
  ['duas\nlinhas', 'duas\nlinhas'],
  ['', ''],
  [1e21, '1e+21'],
  [null, 'null'],
  [undefined, 'undefined'],
  [Symbol('s'), 'Symbol(s)'],
  [{ n: 1, none: undefined, text: 'é\n' }, '{\n  "n": 1,\n  "text": "é\\n"\n}'],
  [[undefined, Number.NaN], '[\n  null,\n  null\n]'],
  [{}, '{}'],
  [new Date(0), '"1970-01-01T00:00:00.000Z"'],
  [new Error('falhou'), '{\n  "message": "falhou"\n}'],
  [refused, '{\n  "message": "401 wrong key",\n  "status": 401,\n  "code": "invalid_api_key"\n}'],
  [
    { error: Object.assign(new Error('x'), { toJSON: () => ({ config: 'key' }) }) },
    '{\n  "error": {\n    "message": "x"\n  }\n}',
  ],
  [itself, '[object Object]'],
  [{ big: 1n }, '[object Object]'],
  [Object.assign(Object.create(null), { big: 1n }), '[object]'],
])('%o is written as %j', (value, line) => {
  expect(serializeArgs(value)).toEqual([line])
})

// Names decide here, but not alone: a count of tokens stays, and so does a key that holds only an
// id, while a refreshToken is masked whole even as an object. An empty secret stays empty, which
// shows that it is not set.
test.each([
  [
    { OPENAI_KEY: 'sk-1', GROK_TOKENS: 900, SENHA_DISPARO_IA: 'sk-1' },
    { OPENAI_KEY: '***', GROK_TOKENS: 900, SENHA_DISPARO_IA: '***' },
  ],
  [{ headers: { 'x-api-key': 'sk-1', accept: '*/*' } }, { headers: { 'x-api-key': '***', accept: '*/*' } }],
  [{ accounts: [{ refreshToken: { value: 'sk-1' } }] }, { accounts: [{ refreshToken: '***' }] }],
  [
    { key: { id: 'A1' }, usage: { max_tokens: 5, totalTokenCount: 7 } },
    { key: { id: 'A1' }, usage: { max_tokens: 5, totalTokenCount: 7 } },
  ],
  [{ apiKey: '' }, { apiKey: '' }],
  [{ body: '{"password": "sk-1 \\" sk-1", "name": "Ana"}' }, { body: '{"password": "***", "name": "Ana"}' }],
  [new Error('GET https://host/v1?key=sk-1&page=2 failed'), { message: 'GET https://host/v1?key=***&page=2 failed' }],
])('%o keeps its secrets', (value, shown) => {
  expect(JSON.parse(serializeArgs(value)[0]!)).toEqual(shown)
})

/**
 * 35 characters, with hyphens and underscores among them: a mask that stopped at one of these
 * would leave the rest readable.
 */
const letters = 'x0-_Y'.repeat(7)

// In running text the shape of a key decides. Its prefix stays, and the mere words "chave" and
// "senha" are left alone.
test.each([
  ['Authorization: Bearer sk-1.a/b=, a chave e a senha', 'Authorization: Bearer ***, a chave e a senha'],
  [`Consumer 'api_key:AIza${letters}' has been suspended.`, "Consumer 'api_key:AIza***' has been suspended."],
  [`Key AQ.${letters}, xai-${letters} (sk-proj-${letters})`, 'Key AQ.***, xai-*** (sk-***)'],
  ['Incorrect API key provided: sk-ab***************yz.', 'Incorrect API key provided: sk-***.'],
])('%j keeps its secrets', (text, shown) => {
  expect(serializeArgs(text)).toEqual([shown])
})

test('a text that somebody made to hold up the log is as quick as any other', () => {
  const start = process.threadCpuUsage()
  // Beginnings of secrets, repeated without an end, are what makes a careless pattern try again
  // from every position.
  for (const run of ['token', '?token', '"token":', '"token" ', 'Bearer ', '-key', 'AIza']) {
    serializeArgs(`?${run.repeat(50_000)}`, `"${run.repeat(50_000)}`, { [run.repeat(50_000)]: 1 })
  }
  // Counted in microseconds: one second of this thread's processor time for all runs together.
  expect(process.threadCpuUsage(start).user).toBeLessThan(1_000_000)
})

test('every call is printed as it is, but for secrets, and kept as one entry, the newest 1000', () => {
  const { log, error, warn, info } = console
  captureConsole()
  console.error()
  console.error('❌ Erro:\n', { n: 1 })
  console.error({ senha: 'sk-1' }, `sk-${letters}`)
  // An object without secrets is passed on as the object itself; one with a secret is replaced by
  // its masked text.
  expect(printed.mock.calls).toEqual([[], ['❌ Erro:\n', { n: 1 }], ['{\n  "senha": "***"\n}', 'sk-***']])
  expect(logsArray).toEqual(['[ERROR] ', '[ERROR] ❌ Erro:\n {\n  "n": 1\n}', '[ERROR] {\n  "senha": "***"\n} sk-***'])
  for (let call = 1; call <= 1500; call++) console.error(call)
  Object.assign(console, { log, error, warn, info })
  // Three calls came before the 1500, so 503 entries have been dropped and 501 is the oldest left.
  expect([logsArray.length, logsArray[0], logsArray.at(-1)]).toEqual([1000, '[ERROR] 501', '[ERROR] 1500'])
})

test('an error is printed without the request that it carries', () => {
  const { log, error, warn, info } = console
  captureConsole()
  console.error('❌ Erro:', refused)
  Object.assign(console, { log, error, warn, info })
  // Given the error itself, the console would also print its fields, down to the Authorization
  // header.
  expect(printed).toHaveBeenLastCalledWith('❌ Erro:', refused.stack)
})
