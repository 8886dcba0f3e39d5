import { buildPage, installPackages, run } from './prepare.js'

installPackages()
run('tsc', ['-p', '.'])
run('tsc', ['-p', 'window'])
run('biome', ['check', '.'])
run('node', ['scripts/check-imports.ts'])
buildPage()
buildPage('dist/phones', 'simulator/phones')
run('node', ['scripts/install-browser.ts'])
run('vitest', ['run', ...process.argv.slice(2)])
