// Loaded into a package before its own modules, it leads the client to the server of a test in the place of WhatsApp's.
import { findPackageJSON } from 'node:module'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'

const [, program = ''] = process.argv
const { TEST_WHATSAPP = '', TEST_CERTIFICATE = '' } = process.env

if (program.endsWith('main.ts')) {
  const client = join(findPackageJSON('baileys', pathToFileURL(program))!, '..', 'lib', 'index.js')
  const { DEFAULT_CONNECTION_CONFIG, WA_CERT_DETAILS } = await import(pathToFileURL(client).href)
  DEFAULT_CONNECTION_CONFIG.waWebSocketUrl = TEST_WHATSAPP
  WA_CERT_DETAILS.PUBLIC_KEY = Buffer.from(TEST_CERTIFICATE, 'base64')
}
