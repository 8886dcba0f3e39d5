import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['{main,shared,simulator,window}/**/*.test.ts'],
    testTimeout: 30_000,
    hookTimeout: 30_000,
    silent: 'passed-only',
  },
})
