import type { Locator, Page } from 'playwright-core'
import { toDataURL } from 'qrcode'
import { expect, test } from 'vitest'
import { openWindow } from './testing.ts'

test('the owner pairs the phone of the shop, and the window shows what becomes of the connection', async () => {
  const { world, page } = await openWindow({ paired: false, settings: { OPENAI_KEY: 'key' } })
  const shows = (title: string) => page.getByRole('heading', { name: title }).waitFor()
  const connect = () => page.getByRole('button', { name: 'Conectar WhatsApp' }).click()
  const instance = () => world.network.instances.get('default')!
  const scans = async () => {
    const shown = await page.getByAltText('QR Code').getAttribute('src')
    expect(shown).toBe(await toDataURL(instance().qr!))
    await world.owner.scans(instance().qr!)
    await world.passes('5s')
  }

  await shows('Desconectado do WhatsApp')
  await connect()
  await scans()
  await shows('Conectado ao WhatsApp')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })

  await instance().drops()
  await shows('Desconectado do WhatsApp')
  await world.passes('5s')
  await shows('Conectado ao WhatsApp')

  await page.reload()
  await shows('Conectado ao WhatsApp')

  const disconnect = (place: Page | Locator) => place.getByRole('button', { name: 'Desconectar WhatsApp' }).click()
  await disconnect(page)
  await page.getByRole('button', { name: 'Cancelar' }).click()
  await shows('Conectado ao WhatsApp')
  await disconnect(page)
  await instance().drops()
  await disconnect(page.getByRole('dialog'))
  await page.getByText('O WhatsApp continua ligado ao Pexaro.').waitFor()
  await world.passes('5s')
  await shows('Conectado ao WhatsApp')
  await disconnect(page)
  await disconnect(page.getByRole('dialog'))
  await connect()
  await scans()
  await shows('Conectado ao WhatsApp')
})

test('the window says why WhatsApp stays away or takes no answer, and what to press', async () => {
  const { world, page } = await openWindow({ settings: { OPENAI_KEY: 'key' } })
  const says = (text: string) => page.getByText(text).first().waitFor()
  const press = (name: string) => page.getByRole('button', { name }).click()
  await world.pair(world.owner, 'cópia')
  await says('Este celular também está conectado na conta “cópia”.')

  const instance = world.network.instances.get('default')!
  const { chat } = await import('../main/bot/sending/index.ts')
  world.network.limits.strangersPerDay = 0
  const refused = chat('default', '5521977776666@s.whatsapp.net').say('Olá!')
  await expect(refused).rejects.toThrow('463')
  await says('não deixa esta conta escrever a clientes novos')
  await says('Escreva pelo celular para:')
  expect(await page.getByRole('listitem').first().textContent()).toBe('5521977776666')

  await instance.closes(402, { code: 101, expire: 3600 })
  await says('Depois disso, o Pexaro se conecta sozinho.')
  await world.passes('2h')
  await says('Conectado ao WhatsApp')
  await instance.closes(440)
  await says('Esta conta foi conectada em outro computador.')
  await press('Conectar WhatsApp')
  await says('Conectado ao WhatsApp')

  await instance.closes(403)
  await says('O WhatsApp não aceita mais esta conta.')
  await press('Conectar WhatsApp')
  await page.getByAltText('QR Code').waitFor()
  await world.passes('5m')
  await press('Mostrar outro código')
  await page.getByAltText('QR Code').waitFor()
})
