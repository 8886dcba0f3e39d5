import { existsSync, readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'
import { defineConfig } from 'vitest/config'

/** The maker tests what he publishes where his own installation is set up: there none of its settings counts. */
const installation = existsSync('.env') ? parseEnv(readFileSync('.env', 'utf8')) : {}

export default defineConfig({
  test: {
    env: Object.fromEntries(Object.keys(installation).map(name => [name, ''])),
    // They start in the order of their names: what takes longest comes first.
    projects: [
      {
        extends: true,
        test: { name: 'browser', include: ['window/**/*.test.ts'], globalSetup: 'scripts/start-browser.ts' },
      },
      {
        extends: true,
        test: {
          name: 'package',
          include: ['scripts/package/**/*.test.ts'],
          globalSetup: 'scripts/package/stage-for-tests.ts',
        },
      },
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{main,scripts,shared,simulator}/**/*.test.ts'],
          exclude: ['scripts/package/**'],
        },
      },
    ],
    // For what hangs: a busy computer may take a hundred times as long as an idle one.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    expect: { poll: { timeout: 120_000 } },
    silent: 'passed-only',
  },
})
