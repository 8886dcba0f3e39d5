/*
 * Plays whole conversations between customers and a shop in a simulated world, and checks what
 * each phone has received, what is booked and what the files on disk hold. A test writes as a
 * customer, lets the world's time pass, and may let it crash, restart or sleep in between. What
 * `world.models.script` sets stays until the next call: a bare status of 503 makes the models
 * fail, and an empty list brings them back. So the order of scripts, messages and passing time is
 * what each test is about, and moving one line can change its meaning.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { CampaignRecord } from '../../shared/campaigns.ts'
import type { World } from '../../simulator/index.ts'
import { paint } from '../../simulator/services/index.ts'
import { createWorld } from '../../simulator/testing.ts'
import { createShop, customerOf, eventOn, shops } from './booking/testing.ts'
import { stepsOf } from './followup/testing.ts'

test('a week after the conversations: reminders, a purchase, an opt-out, two stars, a crash and a day asleep', async () => {
  const world = await createWorld({
    settings: {
      OPENAI_KEY: 'key',
      AUTO_CONNECT_WHATSAPP: true,
      FOLLOW_UP: 'habilitada',
      MODEL_FOLLOWUP: 'texto-fixo',
      OPT_OUT_FOLLOWUP: 'habilitada',
      TABEL_FOLLOW_UP: stepsOf(
        ['2h', 'Ainda quer o bolo?'],
        ['1d', 'Amanhã tem bolo de milho!'],
        ['2d', 'Última chance!'],
      ),
      ANALYTICS_HABILITADO: true,
    },
    answers: ['O bolo custa dez reais.'],
  })
  const { passes, sleeps, crashes } = world
  const ana = world.phone('5511988887771', 'Ana')
  const bia = world.phone('5511988887772', 'Bia')
  const caio = world.phone('5511988887773', 'Caio')
  const davi = world.phone('5511988887774', 'Davi')
  const customers = [ana, bia, caio, davi]
  /** What each has heard of the reminders, by its first line. */
  const reminders = (customer: typeof ana) =>
    customer.received.map(text => text.split('\n')[0]!).filter(text => /Ainda|Amanhã|Última/.test(text))
  // Each call reads the file anew, so the checks see what has been written to disk by then.
  const file = async (name: string) => JSON.parse(await readFile(join(world.home, 'pexa-gpt-auth', name), 'utf8'))

  // All four ask the same thing, so that only what they do afterwards tells them apart.
  for (const customer of customers) await customer.writes('Quanto custa o bolo?')
  // Long enough for the question about the service to arrive, and too short for the first
  // reminder, which is due after 2h.
  await passes('45m')
  expect(davi.received.at(-1)).toContain('avalie nosso atendimento')
  // The grade and its reason are two messages with time between them; the file has to join them in
  // one record, with `nota` as the number 2.
  await davi.writes('2')
  await passes('30s')
  await davi.writes('Demorou')
  await passes('30s')
  expect(await file('avaliacoes.json')).toMatchObject([{ numero: davi.number, nota: 2, motivo: 'Demorou' }])

  // This goes past the step of 2h but not that of 1d, so each customer must have exactly one
  // reminder, Davi included, though he has given a grade since.
  await passes('4h')
  expect(customers.map(reminders)).toEqual(customers.map(() => ['Ainda quer o bolo?']))
  await bia.writes('Já comprei')
  await caio.writes('1')
  await passes('1m')
  await caio.writes('Não desejo receber alertas')
  await passes('1m')
  // The crash comes after Bia's purchase and Caio's opt-out, so both have to outlive it: the two
  // must hear of no further reminder below.
  await crashes()

  await passes('25h')
  expect(reminders(ana)).toEqual(['Ainda quer o bolo?', 'Amanhã tem bolo de milho!'])
  await passes('24h')
  // The computer sleeps through a day on which the last reminder may fall due. The lists below
  // hold "Última chance!" once, so it must be neither lost nor sent twice.
  await sleeps('24h')
  await passes('5m')
  // Three more days show that nothing follows the last step.
  await passes('3d')
  expect(customers.map(reminders)).toEqual([
    ['Ainda quer o bolo?', 'Amanhã tem bolo de milho!', 'Última chance!'],
    ['Ainda quer o bolo?'],
    ['Ainda quer o bolo?'],
    ['Ainda quer o bolo?', 'Amanhã tem bolo de milho!', 'Última chance!'],
  ])
  expect((await file('followUp.json')).map(({ nome, status }: Record<string, string>) => [nome, status])).toEqual([
    ['Ana', 'FINALIZOU SEM AÇÃO'],
    ['Bia', 'COMPROU'],
    ['Caio', 'OPT-OUT'],
    ['Davi', 'FINALIZOU SEM AÇÃO'],
  ])
  // Only the opt-out puts a number on this list; a purchase or a bad grade does not.
  expect((await file('settings.json')).BLACKLIST_DISPARO_INTELIGENTE).toEqual([caio.number])
})

test.each(shops)(
  'who has booked is not asked whether he still thinks about it, until he gives the appointment up: %s',
  async (_, calendar) => {
    const { world, ana, upToNote, booked } = await createShop({
      ...calendar,
      AUTO_CONNECT_WHATSAPP: true,
      FOLLOW_UP: 'habilitada',
      MODEL_FOLLOWUP: 'texto-fixo',
      TABEL_FOLLOW_UP: stepsOf(['2h', 'Ainda pensando?'], ['2d', 'Última chance!']),
    })
    const phone = world.phone('5511988887777')
    const reminders = () => phone.received.filter(text => /Ainda|Última/.test(text)).length
    await ana.writes('Quanto custa o corte?')
    // `upToNote` brings the booking to its last question, whether there is anything to add; "não"
    // answers that and books.
    await ana.writesAll(...upToNote, 'não')
    expect(booked()).toEqual(['2027-01-14 15:00'])
    await world.passes('1d')
    // A new question after the booking could start the reminders afresh. The restart and the four
    // days after it, longer than both steps, show that it doesn't.
    await ana.writes('Em que rua vocês ficam?')
    await world.restarts()
    await world.passes('4d')
    expect(reminders()).toBe(0)

    // In the menu, 3 is to cancel, 1 picks the appointment, and "sim" confirms it.
    await ana.writesAll('Quero cancelar o meu horário', '3', '1', 'sim')
    expect(booked()).toEqual([])
    await ana.writes('Quanto custa a escova?')
    // Four hours lie between the steps of 2h and 2d, so exactly one reminder is due once the
    // appointment is gone.
    await world.passes('4h')
    expect(reminders()).toBe(1)
  },
)

test.each(shops)('nor is who comes every week, as the shop has noted in its calendar: %s', async (_, calendar) => {
  const { world, ana } = await createShop({
    ...calendar,
    AUTO_CONNECT_WHATSAPP: true,
    FOLLOW_UP: 'habilitada',
    MODEL_FOLLOWUP: 'texto-fixo',
    TABEL_FOLLOW_UP: stepsOf(['2h', 'Ainda pensando?']),
  })
  // The shop has typed the number as people write it, without the country's 55, and it still has
  // to be recognized as that of the phone 5511988887777.
  world.calendar.events = [eventOn(6, '15:00', '16:00', 'Piano Ana (11) 98888-7777')]
  const lesson = { id: 1, date: '2027-01-06', time: '15:00-16:00', service_id: 1, staff_id: 1, customer_id: 7 }
  // The lesson stands in both places because the test runs with each calendar of `shops`, and the
  // same day and hours have to count in either.
  world.bookings.appointments = [lesson]
  const phone = world.phone('5511988887777')
  const reminders = () => phone.received.filter(text => text.includes('Ainda')).length
  await ana.writes('Precisa levar alguma coisa?')
  await world.passes('12h')
  expect(reminders()).toBe(0)

  // Two days later the same kind of question does bring the reminder: a noted lesson holds it back
  // for a time, not for good.
  await world.passes('2d')
  await ana.writes('Quanto custa um mês?')
  await world.passes('4h')
  expect(reminders()).toBe(1)
})

test("who has booked on one of the shop's phones is not asked by the other whether he still thinks about it", async () => {
  const { world, ana, upToNote } = await createShop(shops[0]![1])
  // The second phone has an instance and settings of its own, and only there are the reminders
  // turned on. The booking is made with the first one.
  const sales = world.phone('5511999990001', 'Vendas')
  await world.saveSettings(
    {
      OPENAI_KEY: 'key',
      FOLLOW_UP: 'habilitada',
      MODEL_FOLLOWUP: 'texto-fixo',
      TABEL_FOLLOW_UP: stepsOf(['2h', 'Ainda pensando?']),
    },
    'vendas',
  )
  await world.pair(sales, 'vendas')
  // The first number is Ana's, who books. The second belongs to someone who doesn't, and shows
  // that the reminders of this phone work at all: without it, the test would also pass if none
  // were ever sent.
  const chats = ['5511988887777', '5511988887778'].map(number => world.phone(number).to(sales))
  for (const chat of chats) await chat.writes('Quanto custa o corte?')
  await ana.writesAll(...upToNote, 'não')
  await world.passes('5h')
  expect(chats.map(({ received }) => received.some(text => text.includes('Ainda pensando?')))).toEqual([false, true])
})

test('who wants an appointment in the minute in which the models fail gets there when they are back', async () => {
  const { world, ana } = await createShop(shops[0]![1])
  world.models.script([{ status: 503 }])
  // While the models fail for a moment, the customer gets no answer at all, not even an excuse.
  expect(await ana.writes('Quero marcar um horário')).toBe('')
  await world.passes('30s')
  world.models.script([])
  await world.passes('30s')
  // The whole list is compared, so the menu must have come once and with no word about a problem
  // before it.
  expect(world.phone('5511988887777').received).toEqual([expect.stringContaining('Agendar um horário')])
})

test('who wanted an appointment while the models were failing gets there when he writes again', async () => {
  const { world, ana } = await createShop(shops[0]![1])
  world.models.script([{ status: 503 }])
  await ana.writes('Quero marcar um horário')
  // Unlike the 30 seconds of the test before, five minutes of failing are long enough for the
  // customer to be told of a problem.
  await world.passes('5m')
  expect(world.phone('5511988887777').received).toEqual([expect.stringContaining('houve um problema')])
  world.models.script([])
  // "E aí?" says nothing of an appointment, so the menu can come only from the wish that was kept
  // from his first message.
  expect(await ana.writes('E aí?')).toContain('Agendar um horário')
})

test('whom nobody understands in his booking while the models fail is not told that he is silent, and goes on later', async () => {
  const { world, ana } = await createShop({ ...shops[0]![1], ANALYTICS_HABILITADO: true })
  await ana.writesAll('Quero marcar um horário', '1')
  world.models.script([{ status: 503 }])
  await ana.writesAll('No dia do meu aniversário', 'No meu aniversário!')
  // With the grades turned on, the first test has been asked for one within 45 minutes, so 50
  // would be enough here too. All messages are joined, so that neither text may stand in any of
  // them.
  await world.passes('50m')
  expect(world.phone('5511988887777').received.join()).not.toMatch(/falta de interação|avalie/)
  world.models.script([])
  // The booking still waits for its day after all this, and goes on to the hour.
  expect(await ana.writes('14/01/2027')).toContain('Qual horário')
})

test.each(shops)(
  '%s: who answers in his own words while the models fail is led on when they are back',
  async (_, calendar) => {
    const { world, ana, upToDay, booked } = await createShop(calendar)
    await ana.writesAll(...upToDay, '14/01/2027')
    world.models.script([{ status: 503 }])
    // Such words need a model to become 15:00, so the answer has to be kept for the whole hour in
    // which none replies.
    await ana.writes('lá pelas 3 da tarde')
    await world.passes('1h')
    world.models.script([])
    await world.passes('6m')
    // The hour is understood and the name asked for without another message from the customer.
    expect(world.phone('5511988887777').received.at(-1)).toMatch(/15:00[\s\S]*nome/i)
    await ana.writesAll('Ana Souza', 'não')
    expect(booked()).toEqual(['2027-01-14 15:00'])
  },
)

test('who changes his mind while the models fail for some minutes is booked as he said last', async () => {
  const { world, ana, upToDay, booked } = await createShop(shops[0]![1])
  await ana.writesAll(...upToDay, '14/01/2027')
  world.models.script([{ status: 503 }])
  await ana.writesAll('lá pelas 3 da tarde', 'ou melhor, às 4 da tarde')
  await world.passes('2m')
  // The model is scripted only for words that contain the second message. If the first were read
  // by itself, this answer would not fit it, and the booking could end at 15:00 instead of 16:00.
  world.models.script([{ contains: 'ou melhor', kind: 'answer', answer: '16:00' }])
  await world.passes('5m')
  await ana.writesAll('Ana Souza', 'não')
  expect(booked()).toEqual(['2027-01-14 16:00'])
})

test.each([{ text: 'tem estacionamento?' }, { image: paint('a rua') }])(
  'who asks twice in his booking while the models fail is answered once, and reads its question once more',
  async second => {
    const { world, ana, upToDay } = await createShop(shops[0]![1])
    await ana.writesAll(...upToDay)
    world.models.script([{ status: 503 }])
    await ana.writes('é perto do metrô?')
    const phone = world.phone('5511988887777')
    await phone.sends(second)
    await world.passes('40s')
    // What he has received up to here is the mark for the comparison below, which looks just at
    // what comes later, the last two minutes of failing included.
    const { received } = phone
    await world.passes('2m')
    world.models.script([{ contains: 'metrô?', answer: 'Fica ao lado do metrô.' }])
    await world.passes('5m')
    // Two questions were open, but exactly two messages may follow: one answer, and then the
    // booking's own question, once.
    expect(phone.received.slice(received.length)).toEqual([
      expect.stringContaining('metrô'),
      expect.stringContaining('Para que dia?'),
    ])
  },
)

test('what a customer says to his booking while the models fail waits through a restart, but not beside a person or an answer', async () => {
  const { world, ana, upToDay } = await createShop(shops[0]![1])
  const others = ['5511988887701', '5511988887702', '5511988887703'].map(number => customerOf(world, number, 'Bia'))
  // The list above has three numbers, which makes this cast to three customers true; change both
  // together.
  const [spoken, answered, served] = others as [typeof ana, typeof ana, typeof ana]
  for (const customer of [ana, ...others]) await customer.writesAll(...upToDay, '14/01/2027')
  world.models.script([{ status: 503 }])
  // All four say the same at the same time, one of them aloud. Two will then be overtaken by
  // something newer, and two will not.
  await Promise.all([
    ana.writes('lá pelas 3 da tarde'),
    spoken.says('lá pelas 3 da tarde'),
    answered.writes('lá pelas 3 da tarde'),
    served.writes('lá pelas 3 da tarde'),
  ])
  await world.passes('10m')
  // The models still fail here, so a plain "16:00" has to be understood without them. It also
  // replaces the older words: the hour must not fall back to 15:00 when the models return.
  await answered.writes('16:00')
  // The owner answers this customer himself. His message must remain the last one, so the kept
  // words are not taken up behind his back.
  await world.owner.to(world.phone('5511988887703')).writes('Oi, Bia! Marquei às 15h.')
  await world.passes('1m')
  // The crash comes while the words of the others are still waiting, so they have to be read again
  // from disk.
  await world.crashes()
  await world.passes('30m')
  world.models.script([])
  await world.passes('6m')
  const last = ['5511988887777', '5511988887701', '5511988887702', '5511988887703'].map(number =>
    world.phone(number).received.at(-1),
  )
  expect(last).toEqual([
    expect.stringMatching(/15:00[\s\S]*nome/i),
    expect.stringMatching(/15:00[\s\S]*nome/i),
    expect.stringMatching(/16:00[\s\S]*nome/i),
    'Oi, Bia! Marquei às 15h.',
  ])
})

test.each([
  ['is silent then', []],
  ['has nothing to add then', ['não']],
])('who tells something while the models fail, and %s, is booked with it', async (_, words) => {
  const { world, ana, upToNote, booked, notes } = await createShop(shops[0]![1])
  await ana.writesAll(...upToNote)
  world.models.script([{ status: 503 }])
  // In the first case the customer stops after the allergy, in the second he adds "não" as a
  // message of its own.
  await ana.writesAll('Tenho alergia a amônia', ...words)
  await world.passes('15m')
  await world.crashes()
  await world.passes('15m')
  // The number of words doubles as the number of bookings expected while the models still fail:
  // none for the silent customer, one for him who wrote "não".
  expect(booked()).toHaveLength(words.length)
  world.models.script([])
  await world.passes('6m')
  // By now both cases must have the same single booking, with the note in it, so the one that
  // existed before has not been made twice.
  expect(booked()).toEqual(['2027-01-14 15:00'])
  expect(notes()).toContain('alergia a amônia')
})

test('who leaves the last question open reads that he is booked, and nothing that sounds like the end of it', async () => {
  const { world, ana, upToNote, booked } = await createShop({ ...shops[0]![1], ANALYTICS_HABILITADO: true })
  await ana.writesAll(...upToNote)
  // Nobody answers the last question, and the booking is made all the same. Grades are turned on,
  // so the check below also shows that none is asked for after the confirmation.
  await world.passes('2h')
  expect(booked()).toEqual(['2027-01-14 15:00'])
  expect(world.phone('5511988887777').received.at(-1)).toContain('está confirmado')
})

/** Ana can book there, and has an invoice of R$ 129,90 to pay. */
async function createShopWithInvoice() {
  const billing = { AUTO_CONNECT_WHATSAPP: true, ASAAS: true, ASAAS_KEY: 'key', INTENCAO_ASAAS_COM_IA: true }
  const shop = await createShop({ ...shops[0]![1], ...billing })
  // The customers below type this CPF with its dots and dash, "123.456.789-09", and have to be
  // found by the bare digits. The value 129.9 must reach them as "129,90".
  shop.world.billing.customers = [{ id: 'cus_1', name: 'Ana Souza', cpfCnpj: '12345678909' }]
  shop.world.billing.payments = [{ id: 'pay_1', customer: 'cus_1', value: 129.9, dueDate: '2027-01-20' }]
  return shop
}

test('who wants his invoice and an appointment in one message gets both, whichever question he answers first', async () => {
  const { world, ana } = await createShopWithInvoice()
  await ana.writes('Quero marcar um horário e preciso da segunda via do boleto')
  // The crash falls between the message with two wishes and the first answer, so both wishes have
  // to outlive it.
  await world.crashes()
  expect(await ana.writes('123.456.789-09')).toMatch(/129,90[\s\S]*Agendar um horário/)
  expect(await ana.writes('1')).toContain('Para que dia?')
})

test('who asks something else with his CPF gets his invoice, and an answer', async () => {
  const { world, ana } = await createShopWithInvoice()
  await ana.writes('Segunda via do boleto')
  // "já está cuidando" stands in the prompt of `otherWishes`, which numbers the customer's parts
  // from 1: the CPF is 1 and the question about Saturday is 2. That prompt contains "sábado" as
  // well, so this entry stands before the other.
  world.models.script([
    { contains: 'já está cuidando', answer: '2' },
    { contains: 'sábado', answer: 'Das 8h às 12h.' },
  ])
  expect(await ana.writes('123.456.789-09', 'e sábado vocês abrem?')).toMatch(/129,90[\s\S]*Das 8h às 12h\./)
})

test('who wants his invoice in the middle of a booking gets it, and goes on', async () => {
  const { world, ana, upToDay } = await createShopWithInvoice()
  await ana.writesAll(...upToDay)
  // The booking has just asked for a day; "OUTRO" tells it that these words are no answer to that,
  // which leaves them to the invoice.
  world.models.script([{ contains: 'antes', kind: 'answer', answer: 'OUTRO' }])
  expect(await ana.writes('Antes preciso da segunda via do boleto')).toContain('CPF')
  // The answer holds the invoice first and then the question that was interrupted, so that the
  // customer knows where he was.
  expect(await ana.writes('123.456.789-09')).toMatch(/129,90[\s\S]*Para que dia\?/)
  expect(await ana.writes('14/01/2027')).toContain('Qual horário')
})

/** Sends a campaign to the customer. */
async function offers(world: World, mensagem: string): Promise<void> {
  const campanha: CampaignRecord = {
    id: 1,
    tipo: 'texto-fixo',
    mensagem,
    numeros: ['5511988887777'],
    dataHoraInicio: '2027-01-01T08:00',
    midia: null,
    intervaloMensagens: 5,
    pausaAposMensagens: 10,
    modoConservador: false,
    instanceId: 'default',
    numerosDisparado: [],
    status: 'em aguardo',
  }
  world.window.send('ADD_CAMPANHA', { instanceId: 'default', campanha })
  // The window's message is only sent, so its reply has to be heard before time passes, or the
  // campaign might not be there yet.
  await world.window.hears('ADD_CAMPANHA_reply')
  await world.passes('5m')
}

test('who answers a campaign with one word books, though the phone has greeted him since', async () => {
  const { world, ana } = await createShop({ ...shops[0]![1], DISPARO_INTELIGENTE_ATIVO: true })
  world.owner.greeting = 'Olá! Obrigado por falar com o Salão Flor. Já respondemos.'
  // The script looks for the customer's word in small letters and quotation marks, as the prompt
  // has it, though he writes "Quero!".
  world.models.script([{ contains: '"quero!"', answer: '1' }])
  await offers(world, 'Semana do corte: R$ 45! Vamos marcar?')
  // The greeting is the last message before his answer, so "Quero!" would make no sense if it were
  // read only against that.
  expect(world.phone('5511988887777').received).toEqual([expect.stringContaining('R$ 45'), world.owner.greeting])
  expect(await ana.writes('Quero!')).toContain('Agendar um horário')
})

test('who answers the question of his booking only after an offer goes on booking, and is asked for no grade before', async () => {
  const { world, booked, ana, upToDay } = await createShop({
    ...shops[0]![1],
    DISPARO_INTELIGENTE_ATIVO: true,
    ANALYTICS_HABILITADO: true,
  })
  await ana.writesAll(...upToDay, '14/01/2027')
  await world.passes('1h')
  await offers(world, 'Luzes pela metade do preço! Quer aproveitar?')
  await world.passes('3h')
  // The offer is still the last message after three hours, so no request for a grade has come
  // behind it.
  expect(world.phone('5511988887777').received.at(-1)).toContain('Luzes')
  // The day was chosen before the offer and has to be remembered, since he now gives only the
  // hour. The flag `s` lets the pattern run across lines.
  expect(await ana.writes('pode ser às 10h')).toMatch(/14 de janeiro de 2027, 10:00.*Nome/s)
  await ana.writesAll('Ana Souza', 'não')
  expect(booked()).toEqual(['2027-01-14 10:00'])
})

test.each([
  ['Responda 1 para confirmar ou 2 para remarcar.', '2', '4', 'Para que dia'],
  ['Responda SIM para confirmar ou NÃO para cancelar.', 'Não', '3', 'Tem certeza de que quer cancelar'],
  ['Você confirma?', 'Não', '3', 'Tem certeza de que quer cancelar'],
])('who is reminded of his appointment does with one word what it offers: %s', async (offer, answer, entry, asks) => {
  const { world, ana } = await createShop({
    ...shops[0]![1],
    AUTO_CONNECT_WHATSAPP: true,
    FOLLOW_UP: 'habilitada',
    MODEL_FOLLOWUP: 'texto-fixo',
    TABEL_FOLLOW_UP: stepsOf(['2h', 'Ainda pensando?']),
  })
  // The number in the title ties the appointment to this customer, and that is what keeps the
  // reminder of 2h away during the twelve hours below.
  world.calendar.events = [eventOn(5, '15:00', '15:30', 'Corte com Ana - 5511988887777')]
  await ana.writes('Quanto custa o corte?')
  await world.window.call('create-feed-token', 'reminders', 'default')
  const message = `Lembrete: corte amanhã às 15h. ${offer}`
  world.site.reminders = [{ customer_phone: '5511988887777', message }]
  world.window.send('watch-feeds', 'default', ['reminders'])
  await world.passes('12h')
  // Nobody asks who has an appointment whether he still thinks about one.
  expect(world.phone('5511988887777').received.at(-1)).toBe(message)
  world.models.script([{ contains: `"${answer.toLowerCase()}"`, answer: entry }])
  expect(await ana.writes(answer)).toContain('Reagendar um agendamento')
  expect(await ana.writesAll(entry, '1')).toContain(asks)
})

test('who wants no more messages in the middle of a booking is let go, and opted out', async () => {
  const { world, ana, upToDay, booked } = await createShop({ ...shops[0]![1], OPT_OUT_FOLLOWUP: 'habilitada' })
  await ana.writesAll(...upToDay, '14/01/2027', '15:00')
  expect(await ana.writes('Para de me mandar mensagem')).toMatch(/não receber mais alertas[\s\S]*saímos do agendamento/)
  await world.passes('2h')
  const settings = JSON.parse(await readFile(join(world.home, 'pexa-gpt-auth', 'settings.json'), 'utf8'))
  expect(settings.BLACKLIST_DISPARO_INTELIGENTE).toEqual(['5511988887777'])
  // Nothing may be booked although day and hour were already given, even after the two hours in
  // which an open last question would have been settled by itself.
  expect(booked()).toEqual([])
})
