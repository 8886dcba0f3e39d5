import { buildPage, installPackages, run } from './prepare.js'

await installPackages()
await buildPage()
await run('node', ['scripts/package/index.ts', ...process.argv.slice(2)])
