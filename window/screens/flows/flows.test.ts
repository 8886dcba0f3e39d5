import { expect, test } from 'vitest'
import { openWindow } from '../../testing.ts'
import { answerExample, examples } from './examples.ts'

async function openScreen() {
  const { world, page } = await openWindow({ settings: { OPENAI_KEY: 'key', FLUXO_ATIVO: true } })
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Fluxo' }).click()
  return { world, page, screen: page.getByRole('region', { name: 'Fluxo', exact: true }) }
}

test('a flow that the owner sets up takes a chat to his system, which gets what the examples say', async () => {
  const { world, page, screen } = await openScreen()
  await screen.getByRole('button', { name: 'Adicionar Fluxo' }).click()
  await screen.getByRole('button', { name: 'Fluxo #1', exact: true }).click()
  await screen.getByLabel('Nome do Fluxo').fill('Vendas')
  await screen.getByLabel('URL do Webhook').fill('loja.example/api')
  const warning = screen.getByText('o seu sistema não recebe nada')
  await warning.waitFor()
  await screen.getByLabel('URL do Webhook').fill(world.services.addresses.hooks)
  await warning.waitFor({ state: 'detached' })
  const idle = screen.getByText('nenhuma conversa entra neste fluxo')
  await idle.waitFor()
  const keyword = screen.getByLabel('Palavra-chave', { exact: true })
  await keyword.fill('COMAR')
  for (const key of ['ArrowLeft', 'ArrowLeft', 'P', 'R']) await keyword.press(key)
  await idle.waitFor({ state: 'detached' })
  for (const event of ['agendamentos', 'resumo', 'eventos'])
    await screen.getByRole('switch', { name: `Notificar ${event}` }).press('Space')
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()

  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes(' Comprar ')
  await world.passes('1m')
  expect(ana.received).toEqual([])

  const [message, ...events] = examples.map(({ body }) => body)
  const flows = await import('../../../main/bot/flows/index.ts')
  flows.enviarWebhookAgendamento('default', 'criado', events[0] as never)
  flows.enviarWebhookResumoConversa('default', events[1] as never)
  flows.enviarWebhookFollowUp('default', events[2] as never)
  await world.passes('1s')
  const bodies = world.services.requests.filter(({ service }) => service === 'hooks').map(({ body }) => body)
  expect(bodies[0]).toMatchObject({ fluxo: { nome: 'Vendas', palavraChave: 'comprar' } })
  expect(shapeOf(bodies[0])).toMatchObject(shapeOf(message) as object)
  const told = events.map(body => ({ ...body, timestamp: expect.any(String) }))
  expect(bodies.slice(1)).toEqual(expect.arrayContaining(told))

  await screen.getByText('Tipos de Webhooks Disponíveis').click()
  await screen.getByText('Webhook de Mensagens').click()
  await screen.getByRole('button', { name: 'Copiar' }).click()
  await page.getByText('Copiado para a área de transferência!').waitFor()
})

test('the system behind a flow answers a customer as the example says, with the token that the screen shows', async () => {
  const { world, page, screen } = await openScreen()
  await screen.getByText('Token para API de Entrada').click()
  await screen.getByRole('button', { name: 'Gerar Token' }).click()
  await page.getByText('Token gerado com sucesso!').waitFor()
  const apiKey = await screen.getByLabel('Token', { exact: true }).inputValue()
  const [address] = (await screen.getByText('/sendWebhook').innerText()).match(/http\S+/)!
  const ana = world.phone(answerExample.phone, 'Ana')
  await fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...answerExample, apiKey }),
  })
  await world.passes('1m')
  expect(ana.inbox).toMatchObject([{ kind: 'document', caption: answerExample.message, mimetype: 'text/plain' }])
})

/** Every value replaced by its type. */
const shapeOf = (body: unknown): unknown =>
  JSON.parse(JSON.stringify(body), (_key, value) => (typeof value === 'object' ? value : typeof value))
