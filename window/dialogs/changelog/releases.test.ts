import { expect, test } from 'vitest'
import application from '../../../package.json' with { type: 'json' }
import { releases } from './releases.ts'

test('the first release that the owner reads of is the one that runs', () => {
  expect(releases[0]!.version).toBe(application.version)
})
