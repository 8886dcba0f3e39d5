/*
 * Plays chats against a shop with a clock, calendars and models of its own, and compares the
 * answers with what then stands in the calendar. Almost every story runs once for each shop. The
 * prepared answers in upToNote lead to the last question, about a note; their last three are the
 * day, the hour and the name, so a story cuts or replaces them from the end. upToDay stops
 * earlier, before the day.
 */
import { expect, test } from 'vitest'
import { newSettings } from '../../../shared/defaults.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { createShop, customerOf, shops } from './testing.ts'
import { texts } from './texts/index.ts'

// How people really write, with both calendars. Here it is Monday, the 4th of January 2027, 10 o'clock.

const story = test.for(shops)
/**
 * The default fields, so that a story can switch off single ones and keep the rest.
 */
const { CAMPOS } = newSettings()

story('who gives up never gets an appointment, and hears that it is over: %s', async ([, shop]) => {
  const { booked, ana, upToNote } = await createShop(shop)
  // Every round begins a new booking, since the words before have ended the last one.
  for (const words of ['não quero mais', 'Desisti', 'cancela', 'sair do agendamento', 'esquece']) {
    expect(await ana.writesAll(...upToNote)).toContain('Sem resposta em 10 minutos')
    expect(await ana.writes(words)).toBe(texts.pt.left)
  }
  // Without its last answer the list stops at the name, so giving up is tried in the middle too.
  expect(await ana.writesAll(...upToNote.slice(0, -1), 'deixa pra lá')).toBe(texts.pt.left)
  expect(booked()).toEqual([])
})

story('who says “pode marcar” to the menu and to the last question has his appointment: %s', async ([, shop]) => {
  const { booked, ana, upToNote } = await createShop(shop)
  for (const words of ['pode marcar', 'isso mesmo', 'confirmo']) {
    // The second prepared answer is the choice in the menu. It is replaced by "pode marcar", and
    // the rest follows from the third on.
    await ana.writesAll(upToNote[0]!, 'pode marcar', ...upToNote.slice(2), words)
    expect(booked()).toEqual(['2027-01-14 15:00'])
    // Frees 15:00 again, without which the next round could not book the same hour.
    await ana.writesAll('Preciso cancelar o agendamento', '3', '1', 'sim')
  }
})

story('who says long after the menu what no entry of it is gets an answer to that: %s', async ([, shop]) => {
  const { world, ana } = await createShop(shop)
  await ana.writes('Quero marcar um horário')
  await world.passes('30m')
  world.models.script(['Te esperamos!'])
  // The answer to his words has to come first and the menu after it.
  expect(await ana.writes('to chegando')).toMatch(/^Te esperamos!.*Agendar/s)
})

story('who is late still has his appointment, and can move it: %s', async ([, shop]) => {
  const { world, booked, ana, upToNote } = await createShop(shop)
  // It is 10 o'clock, so an appointment at 11:00 today has just begun when the hour has passed.
  await ana.writesAll(...upToNote.slice(0, -3), '04/01/2027', '11:00', 'Ana Souza', 'não')
  await world.passes('1h')
  expect(await ana.writesAll('Estou atrasada, quero mudar o horário', '4')).toContain('04/01/2027 11:00')
  await ana.writesAll('1', '04/01/2027', '14:00', 'sim')
  expect(booked()).toEqual(['2027-01-04 14:00'])
})

story('who corrects the hour as soon as he is booked can move his appointment: %s', async ([, shop]) => {
  const { world, booked, ana, upToNote } = await createShop(shop)
  await ana.writesAll(...upToNote, 'não')
  // The scripted answer is meant for the request that speaks of categories: it takes the
  // correction for a wish to move, entry 4 of the menu.
  world.models.script([{ contains: 'categorias', answer: '4' }])
  await ana.writesAll('na vdd 9h', '4', '1')
  world.models.script([])
  await ana.writesAll('14/01/2027', '09:00', 'sim')
  expect(booked()).toEqual(['2027-01-14 09:00'])
})

story('while the models fail, plain answers lead on, and no text books anything: %s', async ([, shop]) => {
  const { world, booked, ana, upToNote } = await createShop(shop)
  // The request about categories still gets an answer, while the others fail with 400.
  world.models.script([{ contains: 'categorias', answer: '1' }, { status: 400 }])
  await ana.writesAll(...upToNote)
  // None of these is a plain yes or no to the last question, so nothing may be booked yet.
  await ana.writesAll('Tenho pressa', 'acho que não vou mais', 'hmm')
  expect(booked()).toEqual([])
  await ana.writes('Não, obrigada!')
  expect(booked()).toEqual(['2027-01-14 15:00'])
})

story(
  'a yes may come in two messages, by voice or with more words, but not before its question: %s',
  async ([, shop]) => {
    const { world, booked, ana, upToNote } = await createShop(shop)
    const phone = world.phone('5511988887777')
    const cancels = ['Preciso cancelar o agendamento', '3']
    // Functions, because each way of agreeing may be sent only after the question of its own round
    // has arrived.
    for (const agrees of [
      () => ana.writes('sim', 'por favor'),
      () => ana.says('Sim.'),
      () => ana.writes('Sim, pode cancelar'),
      () => ana.writes('pode cancelar 🙏'),
    ]) {
      await ana.writesAll(...upToNote, 'não', ...cancels)
      // Sent by the phone itself, with only 11 seconds to follow, so that the next "sim" overtakes
      // the question.
      await phone.writes('1')
      await world.passes('11s')
      // The question is on its way.
      await phone.writes('sim')
      await world.passes('40s')
      // The early "sim" has cancelled nothing, and the question is the last thing he reads. Only
      // the agreement that follows removes the appointment.
      expect(booked()).toHaveLength(1)
      expect(phone.received.at(-1)).toMatch(/SIM/)
      await agrees()
      expect(booked()).toEqual([])
    }
  },
)

story('who cancels and wants another time at once reads that the old one is gone: %s', async ([, shop]) => {
  const { booked, ana, upToNote } = await createShop(shop)
  await ana.writesAll(...upToNote, 'não', 'Preciso cancelar o agendamento', '3', '1')
  // Both messages form one turn, and its answer must tell of the cancelling before it offers the
  // menu.
  expect(await ana.writes('sim', 'dá para marcar outro horário?')).toMatch(/cancelado[\s\S]*Agendar um horário/)
  expect(booked()).toEqual([])
})

story(
  'who says that there is something to add is asked for it, and what it is stands in the calendar: %s',
  async ([, shop]) => {
    // The intention describes a complaint much like the second note below. The note must reach the
    // calendar all the same, and not be taken for that complaint.
    const { notes, ana, upToNote } = await createShop({
      ...shop,
      RESUMO_HABILITADO: true,
      INTENCAO_1_ATIVO: true,
      IA_PARA_INTENCAO: true,
      INTENCAO_1_MENSAGEM: 'Reclamação de um cuidado que queimou',
    })
    await ana.writesAll(...upToNote)
    // A bare yes is no note: it brings the question what to add.
    expect(await ana.writes('Sim, quero')).toContain('observação')
    await ana.writes('Tenho alergia a amônia')
    expect(notes()).toContain('Tenho alergia a amônia')
    // The first booking holds 15:00, so the second takes 16:00.
    await ana.writesAll(...upToNote.with(-2, '16:00'), 'da última vez a tinta queimou, cuidado')
    expect(notes()).toContain('da última vez a tinta queimou, cuidado')
  },
)

story('questions and other wishes in between are answered, and the own question comes again: %s', async ([, shop]) => {
  const { world, booked, ana, upToNote } = await createShop({
    ...shop,
    OPENAI_ASSISTANT_INSTRUCTIONS: 'A coloração custa R$ 90.',
    RESUMO_HABILITADO: true,
    INTENCAO_1_ATIVO: true,
    INTENCAO_1_MENSAGEM: 'Quero falar com a gerente',
    MENSAGEM_NOTIFICACAO: 'Já chamei a gerente.',
  })
  // One booking followed by a move, which stops at the question whether to move to 16:00.
  const answers = [...upToNote, 'Não', 'Preciso reagendar', '4', '1', '15/01/2027', '16:00']
  for (const [place, answer] of answers.entries()) {
    // Kept to compare: after the answer about the price, exactly this question must come again.
    const question = await ana.writes(answer)
    // Who always writes the same would be taken for a machine.
    const asks = `Quanto custa a coloração${'?'.repeat(place + 1)}`
    // After "Não" the booking is done and no question is open that could be repeated.
    if (answer !== 'Não') expect(await ana.writes(asks)).toBe(`A coloração custa R$ 90.\n${question}`)
  }
  // One message both changes the hour and asks something. The answer comes first, then the
  // question with 17:00 in place of 16:00.
  expect(await ana.writes('Melhor às 17h. Quanto custa a coloração?')).toMatch(/^A coloração custa R\$ 90\.\n.*17:00/s)
  expect(await ana.writes('quero falar com a gerente')).toMatch(/^Já chamei a gerente\.\n.*SIM/s)
  await ana.writes('sim')
  expect(booked()).toEqual(['2027-01-15 17:00'])
  expect(world.phone('5511988887777').received.at(-1)).toContain('remarcado')
})

story('an answer counts for a day, if what it is about has not changed: %s', async ([, shop]) => {
  const { world, booked, ana, upToDay } = await createShop(shop)
  await ana.writesAll(...upToDay)
  await world.passes('3h')
  await ana.writes('14/01/2027')
  await world.passes('3h')
  expect(await ana.writesAll('15:00', 'Ana Souza', 'não')).toMatch(/14\/01\/2027.*15:00/s)

  await ana.writesAll('Preciso cancelar o agendamento', '3', '1')
  await world.passes('3h')
  // The appointment moves from 15:00 to 16:00 without the customer's doing. Both stores are
  // changed, so the story need not know which of them the shop uses.
  for (const one of world.bookings.appointments) one.time = '16:00-16:30'
  for (const { start, end } of world.calendar.events) {
    start.dateTime = '2027-01-14T16:00:00-03:00'
    end.dateTime = '2027-01-14T16:30:00-03:00'
  }
  // His yes was meant for 15:00, so it brings a new question with 16:00. Only the second yes
  // cancels.
  expect(await ana.writes('SIM')).toContain('14/01/2027 16:00')
  await world.passes('3h')
  expect(await ana.writes('SIM')).toContain('cancelado')
  expect(booked()).toEqual([])
})

story(
  'who leaves the last question open has the appointment, and reads it, unless a person has taken over: %s',
  async ([, shop]) => {
    const { world, booked, ana, upToNote } = await createShop(shop)
    const phone = world.phone('5511988887777')
    await ana.writesAll(...upToNote)
    // Neither service can be reached when the ten minutes of silence are over.
    world.calendar.fails = [{ status: 503 }]
    world.bookings.fails = [{ status: 503 }]
    const { length } = phone.received
    await world.passes('12m')
    // No appointment and no message: he must not read of a booking that has failed.
    expect([booked(), phone.received.length]).toEqual([[], length])
    world.calendar.fails = []
    world.bookings.fails = []
    // Once the services answer again, the booking is made up for without a word from him, and he
    // hears of it once.
    await world.passes('12m')
    expect(booked()).toEqual(['2027-01-14 15:00'])
    expect(phone.received.slice(length)).toEqual([expect.stringMatching(/14\/01\/2027.*15:00/s)])

    await ana.writesAll(...upToNote.with(-2, '16:00'))
    // The owner writes to the customer himself, after which the silence must no longer book 16:00.
    // One appointment remains, the earlier one.
    await world.owner.to(phone).writes('Oi Ana, aqui é a gerente!')
    await world.passes('1h')
    expect(booked()).toHaveLength(1)
  },
)

story('nobody is warned for the silence that books his appointment: %s', async ([, shop]) => {
  const { world, ana, upToNote } = await createShop({ ...shop, ANALYTICS_HABILITADO: true })
  const phone = world.phone('5511988887777')
  await ana.writesAll(...upToNote)
  const { length } = phone.received
  await world.passes('1h')
  // In a whole hour the confirmation is the only message.
  expect(phone.received.slice(length)).toEqual([expect.stringContaining('confirmado')])
})

story(
  'who has read that he is booked without an answer is, also when the shop closes before that: %s',
  async ([, shop]) => {
    const { world, booked, upToNote, ana } = await createShop({ ...shop, AUTO_CONNECT_WHATSAPP: true })
    const phone = world.phone('5511988887777')
    await ana.writesAll(...upToNote)
    // The ten minutes run out while the shop is closed, so the booking is due when it opens again.
    await world.restarts(() => world.clock.passes('14h'))
    await world.passes('2m')
    expect(booked()).toEqual(['2027-01-14 15:00'])
    expect(phone.received.at(-1)).toMatch(/14\/01\/2027.*15:00/s)

    await ana.writesAll(...upToNote.with(-2, '16:00'))
    await world.crashes()
    await world.passes('2m')
    // The open question outlives the crash, with its promise to book without an answer.
    expect(phone.received.at(-1)).toContain('Sem resposta em 10 minutos')
    await world.crashes()
    await ana.writes('Sou canhota')
    await world.passes('15m')
    expect(booked()).toEqual(['2027-01-14 15:00', '2027-01-14 16:00'])
    // He answers after a second crash, and then the time runs out as well. Together they may
    // confirm 16:00 only once.
    expect(phone.received.filter(text => /confirmado.*16:00/s.test(text))).toHaveLength(1)

    await ana.writesAll(...upToNote.with(-2, '17:00'))
    // He gives up while the shop is closed, and the ten minutes pass too. His message must count
    // before the silence does, so 17:00 is never booked.
    await world.restarts(async () => {
      await phone.writes('Desisti')
      await world.clock.passes('1h')
    })
    await world.passes('15m')
    expect(phone.received.at(-1)).toBe(texts.pt.left)
    expect(booked()).toHaveLength(2)
  },
)

/**
 * Every call opens a new shop, so no wish or appointment of an earlier round can help the next.
 */
const asked = async (shop: Partial<InstanceSettings>, ...answers: string[]) => {
  const { world, ana } = await createShop(shop)
  const answer = await ana.writesAll(...answers)
  return { answer, world, ana }
}

story('what has been said is not asked for again: %s', async ([, shop]) => {
  const isTavrel = 'TIPO_CALENDARIO' in shop
  // This shop needs one more choice than the other, even when service and person have been named.
  const here = isTavrel ? ['2'] : []
  const wish = 'Quero marcar um corte com a Bia sexta às 10h'
  // The wish comes before the menu, with a question, after the menu, or with a Saturday that is
  // then corrected to Friday. All four must lead to Friday the 8th at 10:00 and on to the name.
  for (const begins of [
    [wish, '1'],
    [`${wish}. Vocês aceitam cartão?`, '1'],
    ['agendar um horário', wish],
    ['Quero marcar um corte com a Bia sábado às 10h', 'agendar para sexta'],
  ]) {
    const { answer } = await asked(shop, ...begins, ...here)
    expect(answer).toContain('8 de janeiro de 2027, 10:00')
    expect(answer).toContain('*Nome*')
    if (isTavrel) expect(answer).toContain('Corte com Bia')
  }
})

story('an hour that was taken costs nobody his note, and 0 leads back to the menu: %s', async ([, shop]) => {
  const { world, booked, notes, ana, upToNote } = await createShop(shop)
  // The second customer must be known to the booking service as well; the others stay in the list.
  world.bookings.customers = [...world.bookings.customers, { id: 8, phone: '11988886666', email: 'bia@example.com' }]
  const bia = customerOf(world, '5511988886666', 'Bia')
  await bia.writesAll(...upToNote.slice(0, -1))
  // Two messages in one turn, which together make the name "Bia Souza".
  await bia.writes('Bia', 'Souza')
  // Ana completes her booking at 15:00 while Bia, who chose the same hour, is still at her note.
  await ana.writesAll(...upToNote, 'não')
  expect(await bia.writes('Sou canhota')).toContain('não está disponível')
  // The new hour is enough to book: neither the name nor the note is asked for again.
  await bia.writes('16:00')
  expect(booked()).toEqual(['2027-01-14 15:00', '2027-01-14 16:00'])
  expect(notes()).toContain('Sou canhota')
  expect(notes()).toContain('Nome: Bia Souza')
  await ana.writesAll('Preciso cancelar o agendamento', '3')
  expect(await ana.writes('0')).toContain('1] Agendar')
  expect(await ana.writes('2')).toContain('14/01/2027 15:00')
})

story(
  'who finds another time after all while he cancels keeps the appointment, and others keep theirs: %s',
  async ([, shop]) => {
    const { booked, ana, upToDay, upToNote } = await createShop(shop)
    // Two appointments now stand: the 14th at 15:00 and the 15th at 16:00.
    await ana.writesAll(...upToNote, 'não', ...upToDay, '15/01/2027', '16:00', 'Ana Souza', 'não')
    await ana.writesAll('Preciso cancelar o agendamento', '3')
    expect(await ana.writes('quero mudar o de sexta, dia 15')).toMatch(/1 - .*2 - .*/s)
    await ana.writesAll('0', '3')
    expect(await ana.writes('o do dia 15')).toContain('15/01/2027 16:00')
    // In place of a yes to the cancelling he names a new time, which turns it into a move of the
    // appointment on the 15th. The next Monday is the 11th.
    expect(await ana.writes('na verdade, melhor mudar para segunda às 9h')).toContain('11/01/2027 09:00')
    await ana.writes('sim')
    expect(booked().toSorted()).toEqual(['2027-01-11 09:00', '2027-01-14 15:00'])
    await ana.writesAll('Preciso cancelar o agendamento', '3', '1', 'então deixa')
    expect(booked()).toHaveLength(2)
    // Either day will do, since the story does not settle which appointment is first in the list.
    // Only the hour was named, so the day stays.
    expect(await ana.writesAll('Preciso remarcar', '4', '1', 'pode ser às 17h')).toMatch(/1[14]\/01\/2027 17:00/)
  },
)

story('who has chosen the wrong one of his appointments gets to the other: %s', async ([, shop]) => {
  const { booked, ana, upToDay, upToNote } = await createShop(shop)
  await ana.writesAll(...upToNote, 'não', ...upToDay, '15/01/2027', '16:00', 'Ana Souza', 'não')
  await ana.writesAll('Preciso remarcar', '4', '1', '18/01/2027 09:00')
  // The new time is carried over to the other appointment: the one of the 15th goes to the 18th at
  // 09:00, and the one of the 14th stays.
  await ana.writesAll('não, é o outro', 'sim')
  expect(booked().toSorted()).toEqual(['2027-01-14 15:00', '2027-01-18 09:00'])
  expect(await ana.writesAll('Preciso cancelar o agendamento', '3', '1', 'não, é o outro')).toContain(
    '18/01/2027 09:00',
  )
  await ana.writes('sim')
  expect(booked()).toEqual(['2027-01-14 15:00'])
})

story('who remembers an older appointment while he books gets to it: %s', async ([, shop]) => {
  const { booked, ana, upToDay, upToNote } = await createShop(shop)
  await ana.writesAll(...upToNote, 'não', ...upToDay)
  // The booking just begun gives way to the appointment that already stands.
  expect(await ana.writes('Antes preciso cancelar o horário que eu já tenho')).toMatch(/14\/01\/2027 15:00/)
  await ana.writesAll('1', 'sim')
  expect(booked()).toEqual([])
})

// Here test.each spreads the pair over two parameters, where test.for hands it over as one.
test.each(shops)('a 👍 on the question is a yes, and on anything else it is none: %s', async (_, calendar) => {
  const { world, ana, upToNote, booked } = await createShop(calendar)
  await ana.writesAll(...upToNote, 'não', 'Quero cancelar o meu horário', '3', '1')
  const phone = world.phone('5511988887777')
  const puts = async (text: string, { id }: { id: string }) => {
    await phone.sends({ react: { text, key: { id, remoteJid: phone.lid, fromMe: true } } })
    await world.passes('40s')
  }
  // The last two messages he received; the question whether to cancel is the later one.
  const [earlier, question] = phone.inbox.slice(-2)
  await puts('👍', earlier!)
  expect(booked()).toHaveLength(1)
  await puts('👍', question!)
  expect(booked()).toEqual([])
})

story('who corrects the hour together with his name has both right: %s', async ([, shop]) => {
  const { booked, notes, ana, upToNote } = await createShop(shop)
  await ana.writesAll(...upToNote.slice(0, -1))
  // One turn answers the question about the name and corrects an earlier answer. The hour becomes
  // 16:00, "duda" stays the name, and the note is next.
  expect(await ana.writes('duda', 'na vdd 16h dá?')).toMatch(/16:00.*observação/s)
  await ana.writes('n')
  expect(booked()).toEqual(['2027-01-14 16:00'])
  expect(notes()).toContain('Nome: duda')
})

story('who moves an appointment may keep its hour without naming it: %s', async ([, shop]) => {
  const { booked, ana, upToNote } = await createShop(shop)
  await ana.writesAll(...upToNote, 'não', 'Preciso remarcar', '4', '1')
  // The day is new, Friday the 8th, and 15:00 comes from the appointment being moved.
  expect(await ana.writes('pode ser sexta, no mesmo horário?')).toContain('08/01/2027 15:00')
  await ana.writes('pode sim, muito obrigada')
  expect(booked()).toEqual(['2027-01-08 15:00'])
})

story('the model that answers a question in between knows what the customer is booking: %s', async ([, shop]) => {
  const { world, ana, upToNote } = await createShop(shop)
  await ana.writesAll(...upToNote.slice(0, -1))
  await ana.writes('Demora muito?')
  // As JSON the request is a single line, so the pattern needs no flag to reach across line
  // breaks. It expects his words in lower case.
  expect(JSON.stringify(world.models.requests.at(-1))).toMatch(/14 de janeiro de 2027, 15:00.*demora muito/)
})

story('who is sure needs no "sim", and who writes his address half is asked for the rest: %s', async ([, shop]) => {
  // With these two fields off, the address is asked for right after the name.
  const { booked, ana, upToNote } = await createShop({ ...shop, CAMPOS: { ...CAMPOS, empresa: false, assunto: false } })
  expect(await ana.writesAll(...upToNote.slice(0, -1), 'ana')).toContain('Email')
  expect(await ana.writes('ana@gmail')).toContain('nome@exemplo.com')
  expect(await ana.writesAll('ana@gmail.com')).toContain('observação')
  await ana.writesAll('nãooo', 'Preciso cancelar o agendamento', '3', '1')
  await ana.writes('aham, blz')
  expect(booked()).toEqual([])
})

story('who does not mind gets the first of the list, and today only hours that are to come: %s', async ([, shop]) => {
  const { world, booked, ana } = await createShop(shop)
  // The shop with more questions gets its extra answers, "tanto faz" among them.
  const here = 'TIPO_CALENDARIO' in shop ? ['2', 'tanto faz', '1'] : []
  await world.passes('6h')
  // Six hours after 10 it is 16:00, so the list begins at 16:30.
  expect(await ana.writesAll('Quero marcar um horário para hoje', '1', ...here)).toMatch(/livres: 16:30, 17:00/)
  await ana.writesAll('qualquer horário', 'Ana', 'não')
  expect(booked()).toEqual(['2027-01-04 16:30'])
  await world.passes('3h')
  // Around 19:00 today has no free hour left, so he is asked for another day.
  expect(await ana.writesAll('Quero marcar um horário para hoje', '1', ...here)).toContain('outro dia')
})
