import { expect, test, vi } from 'vitest'
import { createWorld } from '../../../simulator/testing.ts'

test('a long list is looked up at a pace that WhatsApp puts up with, and again where it gives no answer', async () => {
  const world = await createWorld()
  const customers = Array.from({ length: 170 }, (_, place) => world.phone(String(5511988880000 + place)).number)
  // He registered before his number got its ninth digit.
  const caio = world.phone('553188886666').number
  const nobody = world.phone('5511900000000')
  nobody.hasAccount = false
  const check = (...numbers: string[]) =>
    world.window.call('check-whatsapp-numbers', { instanceId: 'default', numbers })
  world.network.limits.lookUpsPerMinute = 120
  const { lineOf } = await import('../chat/index.ts')
  vi.spyOn(lineOf('default').session!, 'onWhatsApp').mockResolvedValueOnce(undefined)

  const all = check(...customers, '5531988886666', nobody.number, customers[0]!)
  expect(await world.window.hears('numbers-checked')).toEqual([{ instanceId: 'default', done: 0, total: 172 }])
  await world.passes('5m')
  expect(await all).toEqual([...customers, caio])
  await world.window.hears('numbers-checked', ({ done }) => done === 172)

  await world.network.goesDown()
  await world.passes('2m')
  await expect(check('5511900000001')).rejects.toThrow('não está conectado')
})
