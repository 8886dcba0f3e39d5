import type { Locator, Page } from 'playwright-core'
import { toDataURL } from 'qrcode'
import { expect, test } from 'vitest'
import { openWindow } from './testing.ts'

test('the owner pairs the phone of the shop, and the window shows what becomes of the connection', async () => {
  const settings = { OPENAI_KEY: 'key', OPENAI_ASSISTANT_INSTRUCTIONS: 'Venda pão.' }
  const { world, page } = await openWindow({ paired: false, settings })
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
  await page.getByAltText('QR Code').waitFor()
  await world.passes('5m')
  await page.getByRole('button', { name: 'Mostrar outro código' }).click()
  await scans()
  await shows('Conectado ao WhatsApp')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  // The button that connects is gone.
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('Conectado ao WhatsApp')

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
  await page.getByText('Ligue o WhatsApp da sua loja ao Pexaro.').waitFor()
  await connect()
  await scans()
  await shows('Conectado ao WhatsApp')
})
