/*
 * Lets customers write to a shop with many features turned on, and checks that every wish in their
 * words is met, in which order, and with how many requests to the models. `openShop` builds the
 * world and returns `says`, which sends messages, waits, and reports only what that turn has
 * added. The tests also cover short answers, which make sense only beside an earlier question of
 * the shop.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { paint } from '../../simulator/services/index.ts'
import { createWorld } from '../../simulator/testing.ts'
import { google } from './booking/testing.ts'

/** A hairdresser's with a price list, whose customers can book and ask for their invoices. */
async function openShop() {
  const world = await createWorld({
    settings: {
      OPENAI_KEY: 'key',
      OPENAI_ASSISTANT_INSTRUCTIONS:
        'Ficamos na Rua das Flores. Aceitamos cartão. A escova sai por R$ 50, quer marcar?',
      AGENDAMENTO_FLAG: true,
      ...google,
      LISTA_ARQUIVOS: 'habilitada',
      LISTA_SELECIONADA_ARQUIVOS: 'loja',
      LISTA_DE_ARQUIVOS_COMPLETA: [
        {
          nome: 'loja',
          arquivos: ['preços.pdf', 'cortes.png'],
          prompts: ['tabela de preços', 'fotos dos cortes'],
          mensagens: ['', ''],
        },
      ],
      RESUMO_HABILITADO: true,
      IA_PARA_INTENCAO: true,
      INTENCAO_1_ATIVO: true,
      INTENCAO_1_MENSAGEM: 'Falar com a gerente',
      MENSAGEM_NOTIFICACAO: 'Já chamei a gerente.',
    },
  })
  const folder = join(world.home, 'pexa-gpt-auth', 'arquivos')
  await mkdir(folder, { recursive: true })
  await writeFile(join(folder, 'preços.pdf'), '%PDF-1.7')
  await writeFile(join(folder, 'cortes.png'), paint('cortes'))
  const ana = world.phone('5511988887777', 'Ana')
  const says = async (...texts: string[]) => {
    // Both lengths are taken before writing, so that the answers and requests of earlier turns
    // don't count.
    const { length } = ana.inbox
    const asked = world.models.requests.length
    await ana.writes(...texts)
    // The answers are collected once, after these 40 seconds; what comes later is missing from the
    // result.
    await world.passes('40s')
    // A file without a text is shown by its name, and a picture with neither by its kind, "image".
    const answers = ana.inbox.slice(length).map(({ text, fileName, kind }) => text ?? fileName ?? kind)
    return { answers, requests: world.models.requests.length - asked }
  }
  return { world, says }
}

const menu = expect.stringContaining('Agendar um horário')
const caption = expect.stringContaining('arquivo')

// The lists are compared in order: the menu ends in a question, so it stands last even where the
// booking was asked for first.
test.each([
  [['Quero marcar um horário e me manda a tabela de preços'], ['preços.pdf', caption, menu]],
  [['Me manda a tabela de preços e quero ver as fotos dos cortes'], ['preços.pdf', caption, 'image']],
  [
    ['Oi! Quero marcar um horário', 'A loja fica em que rua?'],
    ['Ficamos na Rua das Flores.', menu],
  ],
  [['Me manda a tabela de preços. Vocês aceitam cartão?'], ['preços.pdf', caption, 'Aceitamos cartão.']],
  [['Quero falar com a gerente, e queria marcar um horário'], ['Já chamei a gerente.', menu]],
])('who writes %j gets all that he wants, and is asked last', async (texts, expected) => {
  const { says } = await openShop()
  expect((await says(...texts)).answers).toEqual(expected)
})

test.each([
  [['A escova sai por quanto?', 'Sim!'], menu],
  [['A escova sai por quanto?', 'Não'], expect.not.stringContaining('Agendar')],
])(
  'who writes %j after one another is understood together with what he answers',
  async ([question, answer], expected) => {
    const { says } = await openShop()
    expect((await says(question!)).answers).toEqual([expect.stringContaining('quer marcar?')])
    expect((await says(answer!)).answers[0]).toEqual(expected)
  },
)

test('who quotes an earlier question of the shop is understood together with that', async () => {
  const { world, says } = await openShop()
  await says('A escova sai por quanto?')
  await says('A loja fica em que rua?')
  const ana = world.phone('5511988887777')
  // Another answer has come since, so the quoted message must be picked out by its text; as the
  // newest one it would be the wrong one.
  const [question] = ana.inbox.filter(({ text }) => text?.includes('quer marcar?'))
  await ana.answers(question!, 'Sim!')
  await world.passes('40s')
  expect(ana.received.at(-1)).toEqual(menu)
})

test('the model knows that it makes no appointments, and how the customer gets one', async () => {
  const { world, says } = await openShop()
  await says('Vocês ficam em que rua?')
  // This is a function because it must read the newest request each time, before and after the
  // settings change.
  const asked = () => JSON.stringify(world.models.requests.at(-1)!.body)
  expect(asked()).toMatch(/nunca diga que fez isso.*quero marcar um horário/)
  await world.saveSettings({ AGENDAMENTO_FLAG: false })
  await says('E que horas abrem?')
  expect(asked()).not.toContain('nunca diga')
})

test('who wants one thing gets it once, and no model reads him for more', async () => {
  const { says } = await openShop()
  // `SEAM` cuts this into "Oi,", "tudo bem?", "Quero marcar um horário," and "por favor!". The
  // courtesies must not count as parts, or `otherWishes` would ask a model once more.
  const { answers, requests } = await says('Oi, tudo bem? Quero marcar um horário, por favor!')
  expect(answers).toEqual([menu])
  // Each stage that looks for wishes has asked once.
  expect(requests).toBe(3)
})

test('a slow model costs a customer no more time where many features look for their wishes', async () => {
  const { world, says } = await openShop()
  await says('Oi')
  // The 40 seconds of `says` have room for the wait, one delay for all readings together and one
  // for the answer, 30 in all. Three readings after one another would need 50.
  world.models.script([{ delay: 10_000 }])
  // The turn begins after ten seconds; then the model reads him, and answers.
  expect((await says('Vocês ficam em que rua?')).answers).toEqual(['Ficamos na Rua das Flores.'])
})
