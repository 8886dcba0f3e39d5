import { buildPage, installPackages, run } from './prepare.js'

await installPackages()
await buildPage()
await run('node', ['main/main.ts', ...process.argv.slice(2)])
