import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['{main,shared,simulator,window}/**/*.test.ts'],
    // For what hangs: a busy computer may take a hundred times as long as an idle one.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    silent: 'passed-only',
  },
})
