/*
 * Plays customers through two small dialogues, a cake order and a pick-up errand, and checks what
 * they hear, what gets ordered and who learns of it. Each of the two setup functions creates a
 * simulated world, registers its dialogue and puts a stage that begins it into the shared
 * pipeline, so that a phone's messages travel through the other stages too. The last step of a
 * dialogue pushes to an array which the test reads afterwards. The tests move time on with
 * `world.passes`, and their numbers depend on the delays and the patience set here. One test does
 * without a world and hands the dialogue a made-up turn, to control when a step finishes.
 */
import { expect, test, vi } from 'vitest'
import type { FlowRecord } from '../../../shared/settings.ts'
import { paint, pdfOf, type ScriptedAnswer, voiceNote } from '../../../simulator/services/index.ts'
import { createWorld } from '../../../simulator/testing.ts'
import type { Turn } from '../turn.ts'

/** An order for a cake: what stands on it, a picture for it, and the password of the customers' club. */
type Cake = { etapa: 'words' } | { etapa: 'picture' | 'password'; words: string }

/** A bakery that takes orders for cakes. A flow and a model, which looks for files to send, hear whatever they can. */
async function createBakery() {
  // The scripts below pick out the model's request about files by this prompt, "cardápio", and
  // answer it apart from the customer's own question.
  const files = { nome: 'lista 1', arquivos: ['cardapio.pdf'], prompts: ['cardápio'], mensagens: [] }
  const world = await createWorld({
    settings: { OPENAI_KEY: 'key', LISTA_ARQUIVOS: 'habilitada', LISTA_DE_ARQUIVOS_COMPLETA: [files] },
  })
  // The flow's webhook leads to the simulated services, so whatever it hears ends up in
  // `world.services.requests`, where the tests look for the password.
  const flow = { apenasWebhookSaida: true, webhookUrl: world.services.addresses.hooks } as FlowRecord
  await world.saveSettings({ FLUXO_ATIVO: true, FLUXOS: [flow] })

  const { delay } = await import('../../timing.ts')
  const { ResumableMap } = await import('../chat/index.ts')
  const { stages } = await import('../pipeline.ts')
  const { awaited, dialogue } = await import('./index.ts')
  const orders: string[] = []
  const cakes = dialogue<Cake>({
    chats: new ResumableMap('bolo'),
    steps: {
      // `typedText` keeps the customer's capitals, so "Parabéns, Zé!" is ordered just so; `text`
      // comes in small letters, which is why "Quero um bolo" begins the dialogue below.
      words: async ({ typedText }) => ({ next: { etapa: 'picture', words: typedText }, says: 'E qual imagem?' }),
      async picture({ msg }, cake) {
        // Returning the same progress keeps the customer at this stage: "a do ano passado" brings
        // no picture, so he is asked for one and the words for the cake stay.
        if (!msg.message?.imageMessage) return { next: cake, says: 'Envie uma imagem, por favor.' }
        return { next: { ...cake, etapa: 'password' }, says: 'Qual é a sua senha do clube?' }
      },
      async password({ typedText }, { words }) {
        // Keeps the check running for five seconds, time enough for a second message to arrive in
        // the middle of it.
        await delay(5000)
        // Throwing leads to `afterFailure`, not out of the dialogue.
        if (typedText !== 'Segredo1') throw new Error('The club does not answer')
        orders.push(words)
        return { next: 'end', says: 'O bolo está encomendado!' }
      },
    },
    inAnyStage: async ({ text }) => (text === 'sair' ? { next: 'end', says: 'Até logo!' } : undefined),
    // Goes on from the progress before the failed step, so a wrong password can be typed again
    // without a new order.
    afterFailure: cake => ({ next: cake, says: 'Não deu certo. Tente de novo, por favor.' }),
    awaits: { picture: 'file', password: 'password' },
    patienceMs: 600_000,
  })
  // Inserts before the last stage, which stays last: [a, b, c] becomes [a, b, new, c]. Appended
  // behind it, this stage would come after whatever the last one does with the message.
  stages.splice(-1, 0, async turn => {
    if (turn.text !== 'quero um bolo') return false
    await cakes.begins(turn, { next: { etapa: 'words' }, says: 'O que escrevemos no bolo?' })
    return true
  })

  const customer = (number: string) => {
    const phone = world.phone(number)
    const answerTo = async (content: Parameters<typeof phone.sends>[0]) => {
      await phone.sends(content)
      // Has to outlast the wait before a turn and the five seconds of the password step; otherwise
      // the line below returns the message before the answer.
      await world.passes('20s')
      return phone.received.at(-1)
    }
    return {
      isInDialogue: () => awaited({ instanceId: 'default', chatId: `${number}@s.whatsapp.net` }) !== undefined,
      writes: (text: string) => answerTo({ text }),
      writesAtOnce: phone.writes,
      says: (text: string) => answerTo({ audio: voiceNote(text), ptt: true, mimetype: 'audio/ogg; codecs=opus' }),
      sendsDocument: () => answerTo({ document: pdfOf(''), mimetype: 'application/pdf', fileName: 'bolos.pdf' }),
      sendsPicture: (caption?: string) => answerTo({ image: paint('bolo'), caption }),
    }
  }
  return { world, orders, ana: customer('5511988887777'), bia: customer('5511988886666') }
}

test('a customer orders a cake, and nobody else learns the password', async () => {
  const { world, orders, ana } = await createBakery()
  expect(await ana.writes('Quero um bolo')).toBe('O que escrevemos no bolo?')
  expect(await ana.writes('Parabéns, Zé!')).toBe('E qual imagem?')
  expect(await ana.writes('a do ano passado')).toBe('Envie uma imagem, por favor.')
  expect(await ana.sendsPicture()).toBe('Qual é a sua senha do clube?')
  // A spoken password does not arrive as the typed "Segredo1", so the step throws and the customer
  // stays at the password.
  expect(await ana.says('Segredo1')).toBe('Não deu certo. Tente de novo, por favor.')
  expect(await ana.writes('Segredo1')).toBe('O bolo está encomendado!')
  expect(orders).toEqual(['Parabéns, Zé!'])
  const heard = [...(await world.window.call('get-logs')), JSON.stringify(world.services.requests)].join()
  // Shows that the logs and requests do hold what the customer wrote; without it, the next check
  // would also pass if nothing had been recorded.
  expect(heard).toContain('Zé')
  // Compared in small letters, because the message's text is also passed on in that form.
  expect(heard.toLowerCase()).not.toContain('segredo')
  // The picture stage awaits a file, and no model may look at it before the dialogue does.
  expect(JSON.stringify(world.models.requests)).not.toContain('data:image')
})

test('files without a word answer no question, which comes again; of a picture counts what was written with it', async () => {
  const { orders, ana } = await createBakery()
  await ana.writes('Quero um bolo')
  expect(await ana.sendsPicture()).toBe('O que escrevemos no bolo?')
  expect(await ana.sendsDocument()).toBe('O que escrevemos no bolo?')
  expect(await ana.sendsPicture('Parabéns!')).toBe('E qual imagem?')
  await ana.sendsPicture()
  await ana.writes('Segredo1')
  expect(orders).toEqual(['Parabéns!'])
})

test('a password that is typed again while it is being checked reaches nobody else either', async () => {
  const { world, orders, ana } = await createBakery()
  await ana.writes('Quero um bolo')
  await ana.writes('Parabéns!')
  await ana.sendsPicture()
  await ana.writesAtOnce('Segredo1')
  // The second password must come while the step's five seconds run. Whoever changes that delay,
  // or the wait before a turn, has to adapt these twelve seconds.
  await world.passes('12s')
  await ana.writesAtOnce('Segredo1')
  await world.passes('1m')
  expect(orders).toEqual(['Parabéns!'])
  expect(JSON.stringify(world.services.requests).toLowerCase()).not.toContain('segredo')
})

test('a password that comes late is one all the same, and whoever greets or asks something then is answered first', async () => {
  const { world, orders, ana } = await createBakery()
  for (const words of ['Oi', 'Vocês abrem hoje?', 'Segredo1']) {
    world.models.script([{ contains: 'cardápio', answer: '-1,0' }, 'Abrimos às 8h.'])
    await ana.writes('Quero um bolo')
    await ana.writes('Parabéns!')
    await ana.sendsPicture()
    // An hour is six times the patience of 600,000 ms, yet the password must still be recognised
    // and kept from the flow.
    await world.passes('1h')
    if (words !== 'Segredo1') expect(await ana.writes(words)).toBe('Qual é a sua senha do clube?')
    expect(await ana.writes('Segredo1')).toBe('O bolo está encomendado!')
  }
  expect(orders).toHaveLength(3)
  expect(JSON.stringify(world.models.requests)).toContain('vocês abrem hoje?')
  expect(JSON.stringify(world.services.requests).toLowerCase()).not.toContain('segredo')
})

test('a dialogue that has begun anew during a long step is not ended by that step', async () => {
  const { ResumableMap } = await import('../chat/index.ts')
  const { awaited, dialogue } = await import('./index.ts')
  const lookUp = Promise.withResolvers<void>()
  const orders = dialogue<{ etapa: 'nome' }>({
    chats: new ResumableMap('nome'),
    steps: { nome: () => lookUp.promise.then(() => ({ next: 'end', says: 'Encomendado!' })) },
    afterFailure: order => ({ next: order }),
    isMeantBy: async () => true,
  })
  const say = vi.fn()
  const turn = { instanceId: 'default', chatId: 'ana', heard: [], typedText: 'Ana', say } as Partial<Turn> as Turn
  await orders.begins(turn, { next: { etapa: 'nome' } })
  // Not awaited: the step hangs on `lookUp`, and the dialogue has to begin anew before that
  // resolves.
  const answering = orders.answers(turn)
  await orders.begins(turn, { next: { etapa: 'nome' } })
  lookUp.resolve()
  await answering
  expect(say.mock.lastCall?.[0]).toBe('Encomendado!')
  // The old step returned "end" and its words were said, but the newer beginning keeps its place.
  // "text" is what a stage without an entry in `awaits` waits for.
  expect(awaited(turn)).toBe('text')
})

test('a dialogue ends by a word, and waits in silence for who comes back to it', async () => {
  const { world, ana, bia } = await createBakery()
  world.models.script([{ contains: 'cardápio', answer: '-1,0' }, 'Pois não?'])
  await ana.writes('Quero um bolo')
  await bia.writes('Quero um bolo')
  expect(await ana.writes('Sair')).toBe('Até logo!')
  expect([ana.isInDialogue(), bia.isInDialogue()]).toEqual([false, true])
  // With the 20 seconds of Ana's "Sair", 585 have passed since Bia's turn was over. Her question
  // came within that turn, so its age is just short of the patience of 600 seconds.
  await world.passes('565s')
  expect(await bia.writes('Parabéns!')).toBe('E qual imagem?')
  await world.passes('10m')
  expect(bia.isInDialogue()).toBe(false)
  // Her place was only dormant: the question comes from the picture stage, not from the beginning.
  expect(await bia.writes('Qual imagem?')).toBe('E qual imagem?')
  expect(bia.isInDialogue()).toBe(true)
})

/** An errand for a customer who says things in his own words: when a cake is fetched, and whether that is right. */
type Errand = { etapa: 'when' } | { etapa: 'sure'; when: string }

async function createPickUp(answers: (string | ScriptedAnswer)[] = []) {
  const world = await createWorld({ settings: { OPENAI_KEY: 'key' }, answers })
  const { ResumableMap } = await import('../chat/index.ts')
  const { stages } = await import('../pipeline.ts')
  const { dialogue } = await import('./index.ts')
  const fetched: string[] = []
  const errands = dialogue<Errand>({
    chats: new ResumableMap('retirada'),
    steps: {
      when: {
        expects: {
          tells: 'a que horas ele vem',
          form: 'o horário no formato HH:mm',
          // "15:00" is taken as it stands; "lá pelas 3 da tarde" gives undefined here, and a model
          // has to write it in the form above.
          plain: words => /^\d\d:\d\d$/.exec(words)?.[0],
        },
        takes: async ({ value }) => ({ next: { etapa: 'sure', when: value }, says: `Às ${value}, certo?` }),
      },
      sure: {
        isLasting: true,
        expects: { tells: 'se a hora está certa' },
        async takes({ is }, _turn, { when }) {
          // Whatever is not a yes drops the hour and asks for it anew, so nothing is fetched on a
          // doubtful answer.
          if (is !== 'yes') return { next: { etapa: 'when' }, says: 'A que horas, então?' }
          fetched.push(when)
          return { next: 'end', says: 'Combinado!' }
        },
      },
    },
    farewell: async () => 'Tudo bem, fica para outra vez.',
    afterFailure: errand => ({ next: errand, says: 'Não deu certo.' }),
    patienceMs: 600_000,
  })
  stages.splice(-1, 0, async turn => {
    if (turn.text !== 'venho buscar') return false
    await errands.begins(turn, { next: { etapa: 'when' }, says: 'A que horas você vem?' })
    return true
  })
  const ana = world.phone('5511988887777', 'Ana')
  const says = async (...texts: string[]) => {
    // Counted before writing, so that only the answers to these texts are returned, in their
    // order.
    const { length } = ana.received
    await ana.writes(...texts)
    await world.passes('30s')
    return ana.received.slice(length)
  }
  // Every test starts with the first question already asked.
  await says('Venho buscar')
  return { world, says, fetched }
}

test.each(['vou ver com a minha esposa', 'pera, é pro meu primo', 'Quanto custa o bolo?', 'oi'])(
  'who asks, greets or needs time a quarter of an hour later is answered, and still has his place: %s',
  async words => {
    const { world, says } = await createPickUp(['Pois não!'])
    await world.passes('15m')
    expect(await says(words)).toEqual(['Pois não!', 'A que horas você vem?'])
    await world.passes('30m')
    expect(await says('15:00')).toEqual(['Às 15:00, certo?'])
  },
)

// The first aside is answered and followed by the question, hence two messages. After the second
// the question is not repeated, and even "15:00" then goes to the model instead of the dialogue.
test('who has gone on to something else a quarter of an hour later is not led back', async () => {
  const { world, says } = await createPickUp(['Pois não!'])
  await world.passes('15m')
  expect(await says('Quanto custa o bolo?')).toHaveLength(2)
  expect(await says('preciso falar com a gerente')).toEqual(['Pois não!'])
  expect(await says('15:00')).toEqual(['Pois não!'])
})

test('people answer in their own words, ask in between and take their time', async () => {
  const { world, says, fetched } = await createPickUp(['Custa R$ 40.'])
  expect(await says('Quanto custa o bolo?')).toEqual(['Custa R$ 40.', 'A que horas você vem?'])
  expect(await says('lá pelas 3 da tarde')).toEqual(['Às 15:00, certo?'])
  // Far beyond the patience of ten minutes, but the stage `sure` is lasting, so a yes still
  // counts.
  await world.passes('3h')
  expect(await says('sim', 'por favor 🙏')).toEqual(['Combinado!'])
  expect(fetched).toEqual(['15:00'])
})

test.each([
  ['desisti', ['Tudo bem, fica para outra vez.']],
  ['sair', ['Tudo bem, fica para outra vez.']],
  ['não', ['A que horas, então?']],
])('"%s" is no yes', async (words, answer) => {
  const { says, fetched } = await createPickUp()
  await says('15:00')
  expect(await says(words)).toEqual(answer)
  expect(fetched).toEqual([])
})

// The model refuses with 401, so "lá pelas 3" and "acho que dá" only bring the question back,
// while "15:00" and "Sim." are understood without it.
test('what nobody understands is asked once more, and without a model only plain words lead on', async () => {
  const { says, fetched } = await createPickUp([{ status: 401 }])
  expect(await says('lá pelas 3')).toEqual(['A que horas você vem?'])
  expect(await says('15:00')).toEqual(['Às 15:00, certo?'])
  expect(await says('acho que dá')).toEqual(['Às 15:00, certo?'])
  expect(await says('Sim.')).toEqual(['Combinado!'])
  expect(fetched).toEqual(['15:00'])
})

// Both times count from "15:00" being sent: after 10.3 seconds the question has not come yet,
// after 11.5 it is there but too fresh to have been read. Either way the "sim" cannot be meant for
// it.
test.each([
  ['had come', 10_300],
  ['could be read', 11_500],
])('a yes that was typed before its question %s is none', async (_, milliseconds) => {
  const { world, says, fetched } = await createPickUp()
  const ana = world.phone('5511988887777')
  await ana.writes('15:00')
  await world.passes(milliseconds)
  expect((await says('sim')).at(-1)).toBe('Às 15:00, certo?')
  expect(fetched).toEqual([])
  expect(await says('sim')).toEqual(['Combinado!'])
})

test('a yes to somebody else is none to the dialogue, unless it quotes the question', async () => {
  const { world, says, fetched } = await createPickUp(['Que bom!'])
  await says('15:00')
  const ana = world.phone('5511988887777')
  // Kept before the offer is sent, since the latest message in the inbox is another one after
  // that.
  const question = ana.inbox.at(-1)!
  await world.passes('20m')
  const chatId = '5511988887777@s.whatsapp.net'
  const offer = world.window.call('send-message', {
    instanceId: 'default',
    chatId,
    messageToSend: 'Quer um café grátis?',
  })
  await world.passes('5s')
  await offer
  // The offer was read last, so a bare yes goes to the model; quoting the question below brings
  // the same word to the dialogue.
  expect(await says('sim')).toEqual(['Que bom!'])
  expect(fetched).toEqual([])
  await ana.answers(question, 'sim')
  await world.passes('30s')
  expect(ana.received.at(-1)).toBe('Combinado!')
  expect(fetched).toEqual(['15:00'])
})

// An hour, plain or read by a model, can only mean the errand. "2", "quero" and "Com leite?" fit
// the offer, which was read last.
test.each([
  ['15:00', 'Às 15:00, certo?'],
  ['lá pelas 3 da tarde', 'Às 15:00, certo?'],
  ['2', 'Já separo!'],
  ['quero', 'Já separo!'],
  ['Com leite?', 'Já separo!'],
])('who has read an offer since the question means one or the other: %s', async (words, answer) => {
  const { world, says } = await createPickUp(['Já separo!'])
  await world.passes('1h')
  const { chat } = await import('../sending/index.ts')
  const offer = chat('default', '5511988887777@s.whatsapp.net').say('Quer um café grátis?', { once: 'oferta' })
  await world.passes('20m')
  await offer
  expect(await says(words)).toEqual([answer])
  // Whoever has spoken of the offer answers what he reads then.
  if (answer === 'Já separo!') expect(await says('15:00')).toEqual([answer])
})
