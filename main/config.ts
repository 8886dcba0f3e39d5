import { existsSync } from 'node:fs'
import { join } from 'node:path'
import * as v from 'valibot'

/** The folder that the application is installed in. */
export const applicationFolder = join(import.meta.dirname, '..')

/** The file in which an installation is set up. */
export const environmentFile = join(applicationFolder, '.env')
if (existsSync(environmentFile)) process.loadEnvFile(environmentFile)

const text = v.optional(v.pipe(v.string(), v.trim()), '')
const address = (usual = '') =>
  v.pipe(
    text,
    v.check(value => value === '' || /^https?:$/.test(URL.parse(value)?.protocol ?? ''), 'não é um endereço http(s)'),
    v.transform(value => value.replace(/\/+$/, '') || usual),
  )

const thisComputer = ['127.0.0.1', '[::1]', 'localhost']
/** Customers' passwords go to such an address, and updates come from one: nobody may listen in. */
const secretAddress = v.pipe(
  address(),
  v.check(value => {
    const { protocol, hostname } = URL.parse(value) ?? {}
    return protocol !== 'http:' || thisComputer.includes(hostname!)
  }, 'não é um endereço https'),
)

/** What an installation may set; `.env.example` explains each entry. */
const environment = v.object({
  PEXARO_BROWSER: text,
  PEXARO_PAGE_URL: address(),
  PEXARO_OPENAI_URL: address('https://api.openai.com/v1'),
  PEXARO_GEMINI_URL: address('https://generativelanguage.googleapis.com'),
  PEXARO_XAI_URL: address('https://api.x.ai/v1'),
  PEXARO_ASAAS_URL: address('https://api.asaas.com/v3'),
  PEXARO_GOOGLE_CLIENT_ID: text,
  PEXARO_GOOGLE_CLIENT_SECRET: text,
  PEXARO_GOOGLE_URL: address(),
  PEXARO_BOOKING_URL: secretAddress,
  PEXARO_SITE_URL: address(),
  PEXARO_DASHBOARD_URL: address(),
  PEXARO_SERVICE_URL: address(),
  PEXARO_SERVICE_TOKEN: text,
  PEXARO_UPDATE_URL: secretAddress,
  PEXARO_UPDATE_KEY: text,
  PEXARO_PACKAGE_ENV: text,
})

/** What is wrong in the settings of an installation, a line for each fault. */
export const faultsIn = (settings: NodeJS.Dict<string>): string[] =>
  (v.safeParse(environment, settings).issues ?? []).map(issue => `${v.getDotPath(issue)}: ${issue.message}`)

/** The application names them and does not start. */
export const configFaults = faultsIn(process.env)

const checked = v.safeParse(environment, process.env)

/** Where there are faults, it holds only what tells how to show them. */
export const config = checked.success
  ? checked.output
  : v.parse(environment, { PEXARO_BROWSER: process.env.PEXARO_BROWSER })
