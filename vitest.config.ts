import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    projects: [
      { extends: true, test: { name: 'application', include: ['{main,shared,simulator}/**/*.test.ts'] } },
      {
        extends: true,
        test: { name: 'window', include: ['window/**/*.test.ts'], globalSetup: 'scripts/start-browser.ts' },
      },
    ],
    // For what hangs: a busy computer may take a hundred times as long as an idle one.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    silent: 'passed-only',
  },
})
