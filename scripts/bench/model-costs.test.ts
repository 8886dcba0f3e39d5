import { expect, test } from 'vitest'
import type { AiEngine } from '../../shared/settings.ts'
import { createWorld } from '../../simulator/testing.ts'
import { everythingOn, modelCosts } from './model-costs.ts'

test.each<AiEngine>(['GPT', 'GEMINI', 'GROK'])(
  "with %s the owner's 20,000 letters of instructions are paid for once a message, whatever is on",
  async engine => {
    const costs = await modelCosts(await createWorld({ settings: everythingOn(engine) }))
    for (const { requests, letters } of Object.values(costs)) {
      expect(requests).toBeGreaterThan(0)
      expect(letters).toBeLessThan(30_000)
    }
  },
)
