import { become, buildPage, installPackages } from './prepare.js'

installPackages()
buildPage()
buildPage('dist/phones', 'simulator/phones')
become('node', ['simulator/demo.ts', ...process.argv.slice(2)])
