import type { IncomingMessage, ServerResponse } from 'node:http'
import { text } from 'node:stream/consumers'
import { HOUR_MS, MINUTE_MS } from '../../../../shared/units.ts'
import { openPrivately, servePage } from '../../../shell/index.ts'
import { settings } from '../../../state.ts'
import { after } from '../../../timing.ts'
import { consentAddress, findAccount, linkAccount, randomName, removeAccount } from './link.ts'
import { accountsPage, endedPage, type News } from './page-view.ts'

/** The open pages by their names. Browsers keep addresses, so a page ends after an hour. */
const pages = new Map<string, { instanceId: string; news?: News }>()
/** The owner's visits to Google, by the state that comes back with him once. */
const visits = new Map<string, { instanceId: string; verifier: string }>()

/** Opens the page on which Google accounts are linked and removed, where the owner is logged in at Google. */
export const openAccounts = (instanceId: string): Promise<void> => openPrivately(newPage(instanceId))

function newPage(instanceId: string, news?: News): string {
  const name = randomName()
  pages.set(name, { instanceId, news })
  after(HOUR_MS, () => pages.delete(name))
  return `${servePage('/verificar-usuario', answer)}/${name}`
}

async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const [path, action] = request.url!.split('?')
  const page = pages.get(path!.split('/')[2]!)
  if (!page || !settings.has(page.instanceId)) return show(response, endedPage())
  const { instanceId } = page
  if (action === 'google') return lead(response, newVisit(instanceId))
  if (request.method !== 'POST') return show(response, accountsPage(instanceId, page.news))
  const form = new URLSearchParams(await text(request))
  await removeAccount(instanceId, form.get('email') ?? '')
  lead(response, newPage(instanceId, 'removed'))
}

const returnAddress = (): string => servePage('/google', welcome)

function newVisit(instanceId: string): string {
  const state = randomName()
  const verifier = randomName()
  visits.set(state, { instanceId, verifier })
  after(10 * MINUTE_MS, () => visits.delete(state))
  return consentAddress(state, verifier, returnAddress())
}

/** Links the account with which the owner comes back from Google. */
async function welcome(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const query = new URLSearchParams(request.url!.split('?')[1])
  const state = query.get('state') ?? ''
  const visit = visits.get(state)
  visits.delete(state)
  if (!visit || !settings.has(visit.instanceId)) return show(response, endedPage())
  const { instanceId, verifier } = visit
  lead(response, newPage(instanceId, await link(instanceId, query.get('code'), verifier)))
}

async function link(instanceId: string, code: string | null, verifier: string): Promise<News> {
  if (!code) return 'refused'
  try {
    const account = await findAccount(code, verifier, returnAddress())
    if (!account) return 'noCalendar'
    linkAccount(instanceId, account)
    return 'linked'
  } catch (error) {
    console.error('❌ A conta Google não pôde ser vinculada:', error)
    return 'failed'
  }
}

function lead(response: ServerResponse, address: string): void {
  response.writeHead(303, { Location: address }).end()
}

function show(response: ServerResponse, page: string): void {
  response.setHeader('Content-Type', 'text/html; charset=utf-8')
  response.setHeader('Content-Security-Policy', "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'")
  // Without a referrer the browser would not say that the page's own form is its own.
  response.setHeader('Referrer-Policy', 'same-origin')
  response.end(page)
}
