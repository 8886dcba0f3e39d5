import { expect, test } from 'vitest'
import { voiceInstructions } from './instructions.ts'

test('every style tells the speech service something of its own, within the length that it takes', () => {
  const texts = Object.values(voiceInstructions)
  expect(texts).toHaveLength(38)
  // "Sensual" speaks like "Simpática e atraente", "Enigmática e fria" like "Super-Herói".
  expect(new Set(texts).size).toBe(36)
  expect(texts.filter(text => text.length < 532 || text.length > 1001)).toEqual([])
})
