/*
 * Checks how the owner's edited list is merged into the current one, with records reduced to
 * number, stage, status and the time of the last step.
 */
import { expect, test } from 'vitest'
import { type FollowUpRecord, funnelStages } from '../../../shared/followups.ts'
import { mergeFollowUps } from './merge.ts'

/** Customers by name, each with his stage; the time of his last step shows what the application has changed. */
const funnel = (stages: Record<string, number>, dataUltimoFollowUp = '1') =>
  Object.entries(stages).map(
    ([numero, etapa]) => ({ numero, etapa, status: funnelStages[etapa], dataUltimoFollowUp }) as FollowUpRecord,
  )

// The columns are base, edited, current and merged. In the last row stage 3 gives way to the
// owner's 2, as it is not the customer's own word, while the 4 above it stays.
test.each([
  ['another stage', { ana: 1, rui: 1 }, { ana: 2, rui: 1 }, { ana: 1, rui: 3 }, { ana: 2, rui: 3 }],
  ['a deletion', { ana: 1, rui: 1 }, { rui: 1 }, { ana: 1, rui: 1, eva: 0 }, { rui: 1, eva: 0 }],
  ['no deletion of who has opted out', { ana: 4, rui: 1 }, {}, { ana: 4, rui: 4 }, { ana: 4, rui: 4 }],
  ['a customer whom the owner wants back', { ana: 4 }, { ana: 1 }, { ana: 4 }, { ana: 1 }],
  ['a customer who has opted out meanwhile', { ana: 0 }, { ana: 1 }, { ana: 4 }, { ana: 4 }],
  ['a customer who has had the last step meanwhile', { ana: 1 }, { ana: 2 }, { ana: 3 }, { ana: 2 }],
])("the owner's edit counts beside what happened meanwhile: %s", (_, base, edited, current, merged) => {
  // Only the current list carries '2', so a record copied from the edited one fails even at the
  // right stage.
  expect(mergeFollowUps(funnel(base), funnel(current, '2'), funnel(edited))).toMatchObject(funnel(merged, '2'))
})
