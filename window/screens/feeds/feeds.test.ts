import { expect, test } from 'vitest'
import { openWindow } from '../../testing.ts'

test('the owner links the booking service, and its reminders reach customers for as long as the switch is on', async () => {
  const { world, page } = await openWindow({ settings: { OPENAI_KEY: 'key', TIPO_CALENDARIO: 'tavrel' } })
  const ana = world.phone('5511988887777', 'Ana')
  await page.getByRole('button', { name: 'Menu' }).click()
  await page.getByRole('navigation').getByRole('button', { name: 'Agendamento' }).click()
  await page.getByRole('button', { name: 'Notificações Quendra' }).click()
  const screen = page.getByRole('region', { name: 'Notificações Quendra' })
  await screen.getByRole('button', { name: 'Gerar Token' }).click()
  await page.getByText('Token gerado com sucesso!').waitFor()
  const token = await world.window.call('get-feed-token', 'reminders', 'default')
  expect(await screen.getByLabel('Token de Acesso').inputValue()).toBe(token)

  const isOn = screen.getByRole('switch', { name: 'Ativar Notificações' })
  world.site.reminders = [{ customer_phone: ana.number, message: 'Até amanhã!' }]
  await world.passes('2m')
  expect(ana.received).toEqual([])
  await isOn.press('Space')
  await expect.poll(() => world.passes('10s').then(() => ana.received)).toEqual(['Até amanhã!'])
  await isOn.press('Space')
  // The main process takes the page's messages in their order.
  await page.getByRole('button', { name: 'SALVAR CONFIGURAÇÕES' }).click()
  await page.getByText('Configurações salvas com sucesso!').waitFor()
  world.site.reminders = [{ customer_phone: ana.number, message: 'Até sábado!' }]
  await world.passes('2m')
  expect(ana.received).toEqual(['Até amanhã!'])
})

test('an installation that is not connected to the service says so where its messages would be set up', async () => {
  const { page } = await openWindow({ settings: { OPENAI_KEY: 'key' } })
  await page.routeWebSocket(/socket/, window => {
    const server = window.connectToServer()
    window.onMessage(message => {
      const { channel, call } = JSON.parse(String(message))
      if (channel === 'get-service') window.send(JSON.stringify({ call, answer: '' }))
      else server.send(message)
    })
  })
  await page.reload()
  for (const name of ['Selvio', 'Fluxo']) {
    await page.getByRole('button', { name: 'Menu' }).click()
    await page.getByRole('navigation').getByRole('button', { name }).click()
    await page.getByRole('region', { name, exact: true }).getByText('PEXARO_SERVICE_TOKEN').waitFor()
  }
})
