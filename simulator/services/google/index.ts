import { type Incoming, type RecordKeeper, Refusal, type Reply } from '../service.ts'
import { createAccounts } from './accounts.ts'
import { createCalendar } from './calendar.ts'
import { errorPage } from './pages.ts'

export { googleClient } from './consent.ts'
export { type Choice, consents } from './visitor.ts'

interface Host {
  answer(request: Incoming): Reply
  /** Hosts of one maker word a refusal in three ways. */
  refuse(refusal: Refusal): Reply
}

/** Google's consent, tokens and calendar, each below the name of its host. */
export function createGoogle() {
  const calendar = createCalendar()
  const accounts = createAccounts()
  const hosts: Record<string, Host> = {
    'accounts.google.com': { answer: accounts.consent, refuse: errorPage },
    'oauth2.googleapis.com': { answer: accounts.tokens, refuse: asTokenError },
    'openidconnect.googleapis.com': { answer: accounts.person, refuse: asApiError },
    'www.googleapis.com': {
      answer: request => calendar.answer(request, accounts.calendarOf(request)),
      refuse: asApiError,
    },
  }
  const reach = ({ path }: Incoming) => {
    const [, name = '', rest = ''] = /^\/([^/]*)(.*)$/.exec(path)!
    return { host: hosts[name], path: rest }
  }
  return {
    records: calendar.records,
    answer(request) {
      const { host, path } = reach(request)
      if (!host) throw new Refusal({ status: 404, message: 'Not Found' })
      return host.answer({ ...request, path })
    },
    refuse: (refusal, request) => (reach(request).host?.refuse ?? asApiError)(refusal),
  } satisfies RecordKeeper
}

const tokenErrors: Record<number, string> = { 400: 'invalid_grant', 401: 'invalid_client' }

function asTokenError(refusal: Refusal): Reply {
  const { status, message, fault } = refusal
  if (status >= 500) return errorPage(refusal)
  return { status, body: { error: fault.code ?? tokenErrors[status], error_description: message } }
}

const reasons: Record<number, string> = {
  400: 'badRequest',
  401: 'authError',
  403: 'rateLimitExceeded',
  404: 'notFound',
  409: 'duplicate',
  410: 'deleted',
  429: 'rateLimitExceeded',
}

function asApiError({ status, message, fault: { code } }: Refusal): Reply {
  const reason = code ?? reasons[status] ?? 'backendError'
  const domain = /limit|quota/i.test(reason) ? 'usageLimits' : 'global'
  return { status, body: { error: { code: status, message, errors: [{ domain, reason, message }] } } }
}
