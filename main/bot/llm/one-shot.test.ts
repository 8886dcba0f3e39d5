import { expect, test } from 'vitest'
import type { AiEngine } from '../../../shared/settings.ts'
import type { WorldOptions } from '../../../simulator/index.ts'
import type { ScriptedAnswer } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'

/** What each service is asked in these tests, and what a model makes of it. */
const services = {
  matchWithAI: [{ message: 'me manda a tabela de preços', prompts: ['cardápio', 'tabela de preços'] }, 1],
  matchWithAIRESUMO: [
    { message: 'quero fazer uma reclamação', prompts: ['falar com um atendente', undefined, 'reclamação'] },
    2,
  ],
  matchWithAIASAAS: [{ message: 'preciso da segunda via', prompts: ['segunda via pagamentos'] }, 0],
  matchWithAIForScheduling: [{ message: 'Olá, quero agendar' }, 1],
  generateMessageWithGPT: [
    { fileName: 'cardápio.pdf', currentMessage: 'me manda o cardápio' },
    'Aqui está o arquivo que você pediu. 😊',
  ],
  generateCustomResponse: [
    { prompt: 'Informe ao cliente que há vaga às 10:00.', clientMessage: 'Oi! Tem vaga?' },
    'há vaga às 10:00.',
  ],
  generateCustomResponseFollowUp: [{ prompt: 'Ainda quer o bolo?' }, 'Ainda quer o bolo?'],
  generateCustomResponseDisparoInteligente: [{ prompt: ' Bolo por R$ 10! ' }, 'Bolo por R$ 10!'],
  generateCustomResponseRESUMO_CONVERSA: [
    { activeChatId: '5511988887777@s.whatsapp.net', historico: ['quero um bolo', '[áudio]'] },
    'O cliente pediu atendimento e aguarda um retorno.',
  ],
} satisfies Partial<Record<keyof typeof import('./index.ts'), [request: object, result: unknown]>>

type Service = keyof typeof services
const names = Object.keys(services) as Service[]

async function shopWith({ settings, ...options }: WorldOptions = {}) {
  const standard = {
    OPENAI_KEY: 'key',
    OPENAI_AI_MODEL: 'gpt-6-luna',
    GEMINI_KEY: 'key',
    GEMINI_MODEL: 'gemini-3.8-flash',
    GROK_API_KEY: 'key',
    GROK_MODEL: 'grok-4.7',
    LANG: 'pt_br',
  }
  const world = await createWorld({ paired: false, settings: { ...standard, ...settings }, ...options })
  const door = await import('./index.ts')
  return {
    ...world,
    ask(name: Service, AI_SELECTED: AiEngine) {
      const service = door[name] as (request: object) => Promise<unknown>
      return service({ ...services[name][0], instanceId: 'default', AI_SELECTED })
    },
  }
}

test.each<[AiEngine, model: string]>([
  ['GPT', 'gpt-6-luna'],
  ['GEMINI', 'gpt-6-luna'],
  ['GROK', 'grok-4.3'],
])('%s finds what is meant and writes what is wanted', async (engine, MODEL_IA_FOLLOW_UP) => {
  const { ask } = await shopWith({ settings: { MODEL_IA_FOLLOW_UP } })
  for (const name of names) expect([name, await ask(name, engine)]).toEqual([name, services[name][1]])
})

test("the owner's choices shape what OpenAI is asked", async () => {
  const { ask, saveSettings, models } = await shopWith({
    settings: {
      OPENAI_AI_MODEL: 'gpt-4o',
      OPENAI_TEMPERATURE: 0.3,
      MODEL_IA_FOLLOW_UP: 'gpt-4.1',
      MODEL_IA_DISPARO_INTELIGENTE: 'gpt-4.1-mini',
    },
  })
  const asked = async (name: Service) => {
    await ask(name, 'GPT')
    const { model, temperature, instructions } = models.requests.at(-1)!.body as Record<string, unknown>
    return [name, model, temperature, instructions]
  }
  const ofItsOwn = expect.stringMatching(/^Você é/)
  const inLanguage = expect.stringMatching(/^Você é.*: pt_br$/)
  const expected: [Service, model: string, temperature: number | undefined, instructions: unknown][] = [
    ['matchWithAI', 'gpt-4o', undefined, ofItsOwn],
    ['matchWithAIRESUMO', 'gpt-4o', 0.3, ofItsOwn],
    ['matchWithAIASAAS', 'gpt-4o', 0.3, ofItsOwn],
    ['matchWithAIForScheduling', 'gpt-4o', 0.1, ofItsOwn],
    ['generateMessageWithGPT', 'gpt-4o', 0.3, ofItsOwn],
    ['generateCustomResponse', 'gpt-4o', 0.3, inLanguage],
    ['generateCustomResponseFollowUp', 'gpt-4.1', 0.3, inLanguage],
    ['generateCustomResponseDisparoInteligente', 'gpt-4.1-mini', 0.3, inLanguage],
    ['generateCustomResponseRESUMO_CONVERSA', 'gpt-4o', 0.3, inLanguage],
  ]
  for (const row of expected) expect(await asked(row[0])).toEqual(row)

  await saveSettings({ OPENAI_ASSISTANT_INSTRUCTIONS: 'Fale como um pirata.' })
  expect((await asked('matchWithAI')).at(-1)).toEqual(ofItsOwn)
  expect((await asked('generateCustomResponse')).at(-1)).toBe('Fale como um pirata.')

  await saveSettings({ MODEL_IA_DISPARO_INTELIGENTE: 'grok-4.3' })
  await ask('generateCustomResponseDisparoInteligente', 'GROK')
  expect(models.requests.at(-1)!.body).toMatchObject({ model: 'grok-4.3' })
})

test.each<[ScriptedAnswer, AiEngine]>([
  [{ answer: ' \n' }, 'GPT'],
  [{}, 'Ondrix'],
  [{ status: 400 }, 'GPT'],
  [{ status: 400 }, 'GROK'],
  [{ status: 400 }, 'GEMINI'],
  [{ declines: true }, 'GEMINI'],
])('where the model gives %j (%s), nothing is meant and nothing is written', async (answer, engine) => {
  const { ask } = await shopWith({ settings: { MODEL_IA_FOLLOW_UP: 'gpt-6-luna' }, answers: [answer] })
  for (const name of names) expect([name, await ask(name, engine)]).toEqual([name, undefined])
})

test.each<AiEngine>(['GPT', 'GEMINI', 'GROK'])(
  '%s reads for a dialogue, and does not speak for the shop then',
  async engine => {
    const shop = 'Fale como um pirata.'
    const settings = { OPENAI_ASSISTANT_INSTRUCTIONS: shop, GEMINI_PROMPT: shop, GROK_PROMPT: shop }
    const { models } = await shopWith({ settings, answers: ['14:00'] })
    const { readWords } = await import('./index.ts')
    const prompt = 'Que horas o cliente quer?'
    expect(await readWords({ prompt, instanceId: 'default', AI_SELECTED: engine })).toBe('14:00')
    const request = JSON.stringify(models.requests.at(-1)!.body)
    expect(request).toContain(`"${prompt}"`)
    expect(request).not.toContain(shop)
  },
)

test('a greeting costs no question', async () => {
  const { models } = await shopWith()
  const { matchWithAIForScheduling } = await import('./index.ts')
  const greeting = { message: 'Oi, tudo bem?', instanceId: 'default', AI_SELECTED: 'GPT' } as const
  expect(await matchWithAIForScheduling(greeting)).toBeUndefined()
  expect(models.requests).toEqual([])
})
