import { buildPage, installPackages, run } from './prepare.js'

await installPackages()
await buildPage()
await run('node', ['scripts/install-browser.ts'])
await run('node', ['scripts/bench.ts'])
