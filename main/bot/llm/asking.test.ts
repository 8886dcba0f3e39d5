import { expect, test } from 'vitest'
import type { AiEngine, InstanceSettings } from '../../../shared/settings.ts'
import type { ScriptedAnswer } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'
import { questions } from './questions.ts'

const PIRATE = 'Fale como um pirata.'

/** A shop with every engine's key, whose owner has told each engine the same. */
async function shopWith(settings: Partial<InstanceSettings>, answers: ScriptedAnswer[] = []) {
  const standard = {
    OPENAI_KEY: 'key',
    OPENAI_AI_MODEL: 'gpt-6-luna',
    OPENAI_ASSISTANT_INSTRUCTIONS: PIRATE,
    GEMINI_KEY: 'key',
    GEMINI_MODEL: 'gemini-3.8-flash',
    GEMINI_PROMPT: PIRATE,
    GROK_API_KEY: 'key',
    GROK_MODEL: 'grok-4.3',
    GROK_PROMPT: PIRATE,
  }
  const world = await createWorld({ paired: false, settings: { ...standard, ...settings }, answers })
  const { matchWithAI, matchWithAIASAAS, matchWithAIForScheduling, matchWithAIRESUMO, ...door } = await import(
    './index.ts'
  )
  const instanceId = 'default'
  return {
    ...world,
    ...door,
    requests: () => world.models.requests.map(({ body }) => JSON.stringify(body)),
    finds: () =>
      Promise.all([
        matchWithAI({ instanceId, message: 'me manda a tabela de preços', prompts: ['cardápio', 'tabela de preços'] }),
        matchWithAIRESUMO({
          instanceId,
          message: 'quero reclamar',
          prompts: ['falar com um atendente', '', 'reclamação'],
        }),
        matchWithAIASAAS({ instanceId, message: 'preciso da segunda via', prompts: ['segunda via pagamentos'] }),
        matchWithAIForScheduling({ instanceId, message: 'Olá, quero agendar' }),
      ]),
    writes: () =>
      Promise.all([
        door.generateMessageWithGPT({ instanceId, fileName: 'cardápio.pdf', text: 'me manda o cardápio' }),
        door.generateCustomResponseDisparoInteligente({ instanceId, text: 'Bolo por R$ 10!' }),
        door.generateCustomResponseFollowUp({ instanceId, text: 'Ainda quer o bolo?' }),
      ]),
    words: () => door.generateCustomResponse({ instanceId, text: 'Há vaga às 10:00.' }),
    sumsUp: () =>
      door.generateCustomResponseRESUMO_CONVERSA({
        instanceId,
        chatId: '5511988887777@s.whatsapp.net',
        text: 'quero um bolo',
      }),
  }
}

const engines: AiEngine[] = ['GPT', 'GEMINI', 'GROK']

test.each(engines)(
  "%s finds what is meant and words a dialogue, and knows nothing of the owner's instructions then",
  async AI_SELECTED => {
    const { finds, words, sumsUp, requests } = await shopWith({ AI_SELECTED })
    expect(await finds()).toEqual([1, 2, 0, true])
    expect(await words()).toBe('Há vaga às 10:00.')
    expect(await sumsUp()).toBe('quero um bolo')
    expect(requests()).toHaveLength(6)
    for (const request of requests()) expect(request).not.toContain(PIRATE)
  },
)

test.each(engines)("%s writes in the shop's name, with the owner's instructions first", async AI_SELECTED => {
  const { writes, requests } = await shopWith({ AI_SELECTED })
  expect(await writes()).toEqual(['Aqui está o arquivo que você pediu. 😊', 'Bolo por R$ 10!', 'Ainda quer o bolo?'])
  expect(requests()).toHaveLength(3)
  for (const request of requests()) expect(request).toMatch(new RegExp(`${PIRATE}.*(Escreva|Reescreva)`))
})

test.each<[ScriptedAnswer, AiEngine]>([
  [{ status: 400 }, 'GPT'],
  [{ status: 400 }, 'GROK'],
  [{ status: 400 }, 'GEMINI'],
  [{}, 'Ondrix'],
])(
  'where the model gives %j (%s), nothing is meant, texts go out as they stand, and follow-ups wait',
  async (answer, AI_SELECTED) => {
    const { finds, sumsUp, ...shop } = await shopWith({ AI_SELECTED }, [answer])
    expect(await finds()).toEqual([undefined, undefined, undefined, false])
    expect(await sumsUp()).toBeUndefined()
    const request = { instanceId: 'default', text: 'Bolo por R$ 10!' }
    expect(await shop.generateCustomResponse(request)).toBe(request.text)
    expect(await shop.generateCustomResponseDisparoInteligente(request)).toBe(request.text)
    await expect(shop.generateCustomResponseFollowUp(request)).rejects.toThrow()
  },
)

test('a text in which the model has changed a price goes out as it stands', async () => {
  const { generateCustomResponse } = await shopWith({}, [{ kind: 'rewording', answer: 'Bolo por apenas R$ 9!' }])
  expect(await generateCustomResponse({ instanceId: 'default', text: 'Bolo por R$ 10!' })).toBe('Bolo por R$ 10!')
})

test("campaigns and follow-ups have a model of their own, unless it is another engine's", async () => {
  const { models, writes, saveSettings } = await shopWith({
    MODEL_IA_FOLLOW_UP: 'gpt-6.1-terra',
    MODEL_IA_DISPARO_INTELIGENTE: 'grok-4.3',
  })
  await writes()
  const used = () => models.requests.slice(-3).map(({ body }) => (body as { model: string }).model)
  expect(used().sort()).toEqual(['gpt-6-luna', 'gpt-6-luna', 'gpt-6.1-terra'])
  await saveSettings({ AI_SELECTED: 'GROK', GROK_MODEL: 'grok-4.7' })
  await writes()
  expect(used().sort()).toEqual(['grok-4.3', 'grok-4.7', 'grok-4.7'])
})

test('a greeting costs no question', async () => {
  const { requests } = await shopWith({})
  const { matchWithAIForScheduling } = await import('./index.ts')
  expect(await matchWithAIForScheduling({ message: 'Oi, tudo bem?', instanceId: 'default' })).toBe(false)
  expect(requests()).toEqual([])
})

test('no question of the application stands within another', () => {
  const sentences = Object.values(questions)
  for (const one of sentences) expect(sentences.filter(other => other.includes(one))).toEqual([one])
})
