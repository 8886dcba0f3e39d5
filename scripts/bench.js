import { become, buildPage, installPackages, run } from './prepare.js'

installPackages()
buildPage()
run('node', ['scripts/install-browser.ts'])
become('node', ['scripts/bench.ts'])
