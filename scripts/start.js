import { become, buildPage, installPackages } from './prepare.js'

installPackages()
buildPage()
become('node', ['main/main.ts', ...process.argv.slice(2)])
