import { buildPage, installPackages, run } from './prepare.js'

await installPackages()
await run('tsc', ['-p', '.'])
await run('tsc', ['-p', 'window'])
await run('biome', ['check', '.'])
await run('node', ['scripts/check-imports.ts'])
await buildPage()
await buildPage('dist/phones', 'simulator/phones')
await run('node', ['scripts/install-browser.ts'])
await run('vitest', ['run', ...process.argv.slice(2)])
