import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { openWindow } from '../testing.ts'

test('with a contrast theme the owner still sees what is on and what is chosen', async () => {
  const { page } = await openWindow({ paired: false })
  await page.emulateMedia({ forcedColors: 'active' })
  const groundOf = (part: Locator) => part.evaluate(element => getComputedStyle(element).backgroundColor)
  const isOn = page.getByRole('switch', { name: 'Quebrar Respostas da IA' }).locator('+ span')
  const isChosen = page.getByRole('radiogroup').getByText('GPT', { exact: true })
  for (const part of [isOn, isChosen]) expect(await groundOf(part)).not.toBe(await groundOf(page.locator('body')))
})

test('a notice covers no field that gets the focus', async () => {
  const { page } = await openWindow({ paired: false })
  await page.getByLabel('Mensagem após ativar IA:').fill('Voltei!')
  const notice = (await page.getByText('Alterações não salvas.').boundingBox())!
  const field = page.getByRole('switch', { name: 'Lista VIP' })
  await field.evaluate(element => element.scrollIntoView())
  expect((await field.boundingBox())!.y).toBeGreaterThan(notice.y + notice.height)
})
