import { expect, test } from 'vitest'
import { createWorld } from '../../../../simulator/testing.ts'

test('the owner adds an account of Tavrel with its password, which nobody else learns', async () => {
  const { window, bookings } = await createWorld({ paired: false })
  const types = async (value: string | null) => {
    const [{ id }] = await window.hears('show-dialog')
    window.send('dialog-answer', id, value)
  }
  const email = window.call('open-email-dialog')
  await types(' loja@example.com ')
  expect(await email).toBe('loja@example.com')

  const accepts = async (password: string | null) => {
    const answer = window.call('validar-email-licenca', 'loja@example.com')
    await types(password)
    return answer
  }
  expect(await accepts(' key&#+%1 ')).toBe(true)
  expect(await accepts('errada')).toBe(false)
  await expect(accepts(null)).rejects.toThrow('senha')
  bookings.fails = [{ status: 401, times: 1 }, { status: 503 }]
  expect(await accepts('key&#+%1')).toBe(false)
  await expect(accepts('key&#+%1')).rejects.toThrow('503')
  expect((await window.call('get-logs')).join()).not.toContain('key&')
})
