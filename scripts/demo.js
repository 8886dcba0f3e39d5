import { buildPage, installPackages, run } from './prepare.js'

await installPackages()
await buildPage()
await buildPage('dist/phones', 'simulator/phones')
await run('node', ['simulator/demo.ts', ...process.argv.slice(2)])
