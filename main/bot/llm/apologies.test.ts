import { expect, test } from 'vitest'
import { apologies, isApology } from './apologies.ts'

test('an apology is known as one, and holds no digit that a matcher would take for its answer', () => {
  for (const apology of Object.values(apologies)) {
    expect(isApology(`${apology}\n`)).toBe(true)
    expect(apology).not.toMatch(/\d/)
  }
  expect(isApology('Desculpe, não temos esse produto.')).toBe(false)
})
