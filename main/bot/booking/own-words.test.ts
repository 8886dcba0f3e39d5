/*
 * Leads each customer through one appointment from booking to cancelling, in each shop and with
 * two kinds of failure. After every change the calendar is compared with what was agreed, and at
 * the end the messages to the staff are counted.
 */
import { expect, test } from 'vitest'
import { createShop, customerOf, shops } from './testing.ts'
import { texts } from './texts/index.ts'

// Two customers who have never seen the booking, at a calendar that fails at every other request. Here it is Monday, the 4th
// of January 2027, 10 o'clock.

type Messages = string[]

/**
 * Each inner list is one turn, whose messages go out together before an answer is awaited.
 */
const inAHurry = {
  name: 'Duda Reis',
  books: [['oii', 'tem hr amanha?', 'de tarde'], ['1'], ['15h'], ['duda'], ['n', 'vlw']],
  /** What only Tavrel asks, after the menu. */
  chooses: [['pelo zap msm, 2'], ['bia'], ['corte']],
  looks: [['q dia é meu hr msm?'], ['2']],
  moves: [['preciso mudar meu hr', 'n vou conseguir'], ['4'], ['1'], ['sex, msm hr'], ['blz']],
  cancels: [['aff', 'vou ter q desmarcar'], ['3'], ['esse'], ['aham']],
}

const withTime: typeof inAHurry = {
  name: 'Lourdes',
  books: [
    ['Boa tarde, meu querido! Aqui é a Lourdes, mãe do Tiago. Gostaria de marcar um horário, se não for incômodo.'],
    ['Eu gostaria de marcar, por gentileza'],
    ['Amanhã está bom para mim, às três da tarde, se Deus quiser'],
    ['Lourdes'],
    ['Não precisa, meu filho, muito obrigada'],
  ],
  chooses: [['Aqui pelo WhatsApp, por favor'], ['Com a Bia, por favor'], ['Quero fazer um corte']],
  looks: [['Bom dia! Queria ver o meu horário, perdi o papelzinho em que anotei'], ['Ver o meu horário, por favor']],
  moves: [
    ['Meu filho, amanhã a Sofia tem dentista. Preciso remarcar o meu horário, se for possível.'],
    ['Remarcar, por favor'],
    ['É o único que eu tenho, meu bem'],
    ['Pode ser na sexta, no mesmo horário?'],
    ['Pode sim, meu filho, muito obrigada pela paciência'],
  ],
  cancels: [
    ['Boa noite, desculpe o horário. Infelizmente vou ter que desmarcar.'],
    ['Desmarcar, infelizmente'],
    ['Esse mesmo'],
    ['Sim, infelizmente pode cancelar'],
  ],
}

/**
 * Two people and two statuses give four cases for each shop.
 */
const people = [inAHurry, withTime].flatMap(person =>
  shops.flatMap(([calendar, shop]) => [503, 0].map(status => ({ person, name: person.name, calendar, shop, status }))),
)

test.each(people)(
  '$name books, looks, moves and cancels at $calendar, whose every other request fails with $status',
  async ({ person, shop, status }) => {
    const { world, booked } = await createShop({
      ...shop,
      NUMEROS_NOTIFICACAO: ['5511977776666'],
      AGENDAMENTO_GOOGLE_CALENDAR: 'habilitada',
      RESUMO_HABILITADO: true,
    })
    // The key is there only in the settings of one shop, which asks more questions after the menu.
    const isTavrel = 'TIPO_CALENDARIO' in shop
    // Sixty pairs of a failure and a success, flattened to 120 entries. Each call makes a new
    // list, so the two services do not use up each other's entries.
    const fails = () => Array.from({ length: 60 }, () => [{ status, times: 1 }, { times: 1 }]).flat()
    const customer = customerOf(world, '5511988887777', person.name)
    const staff = world.phone('5511977776666')
    /** Says everything again as long as he is asked to. */
    const says = async (...turns: Messages[]) => {
      let answer = ''
      for (const messages of turns) {
        // Only the exact text for an unreachable calendar makes him repeat the turn; after another
        // answer he goes on.
        do answer = await customer.writes(...messages)
        while (answer === texts.pt.unreachable)
      }
      return answer
    }
    // Set once the shop stands, so that its creation meets none of these failures.
    world.calendar.fails = fails()
    world.bookings.fails = fails()

    // The first two turns are split off because the extra choices belong between the menu and the
    // day.
    const [greets, menu, ...rest] = person.books as [Messages, Messages, ...Messages[]]
    expect(await says(greets, menu, ...(isTavrel ? person.chooses : []), ...rest)).toMatch(/05\/01\/2027.*15:00/s)
    expect(booked()).toEqual(['2027-01-05 15:00'])
    expect(await says(...person.looks)).toContain('05/01/2027 15:00')
    expect(await says(...person.moves)).toContain('remarcado')
    // Friday after Monday the 4th is the 8th, and the hour stays 15:00 because he asked for the
    // same.
    expect(booked()).toEqual(['2027-01-08 15:00'])
    expect(await says(...person.cancels)).toContain('cancelado')
    expect(booked()).toEqual([])
    // The whole list is compared, so a repeated request that told the staff twice would fail here.
    expect(staff.received).toEqual([
      expect.stringContaining('05/01/2027 às 15:00'),
      expect.stringContaining('alterou'),
      expect.stringMatching(/cancelou.*08\/01\/2027 às 15:00/),
    ])
  },
)
