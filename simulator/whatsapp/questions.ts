import { type BinaryNode, getBinaryNodeChild, isPnUser, jidNormalizedUser } from 'baileys'
import type { Account, Directory } from './accounts.ts'
import type { Device } from './devices.ts'
import { childrenOf, node, WHATSAPP } from './nodes.ts'
import type { Rules } from './rules.ts'

interface Surroundings {
  directory: Directory
  rules: Rules
  unlink(device: Device): void
}

/** Answers what clients ask WhatsApp itself. Where this world has nothing to tell, the answer is empty. */
export function createAnswers({ directory, rules, unlink }: Surroundings) {
  const answers: Record<string, (asked: BinaryNode, device: Device) => BinaryNode | undefined> = {
    encrypt(asked, device) {
      if (asked.tag === 'count') return node('count', { value: device.preKeys })
      if (asked.tag === 'digest') return node('digest')
      if (asked.tag === 'registration') device.preKeys = 100
      return node('list', {}, [])
    },

    privacy: () => node('privacy', {}, [node('category', { name: 'readreceipts', value: 'all' })]),

    usync(asked, { account }) {
      const [query, list] = childrenOf(asked)
      const [wanted, users] = [childrenOf(query!).map(({ tag }) => tag), childrenOf(list!)]
      const isLookUp = wanted.includes('contact')
      if (isLookUp && !rules.mayLookUp(account, users)) return node('error', { code: 429, text: 'rate-overlimit' })
      const found = users.flatMap(user => (isLookUp ? lookUp(user) : (describe(user, wanted) ?? [])))
      return node('usync', {}, [node('list', {}, found)])
    },

    'w:sync:app:state'(asked) {
      const unchanged = childrenOf(asked).map(({ attrs: { name, version } }) => node('collection', { name, version }))
      return node('sync', {}, unchanged)
    },

    'w:mex'(_, { account }) {
      const until = rules.lockedUntil(account)
      const end = until !== undefined && until < Infinity ? String(Math.floor(until / 1000)) : undefined
      const lock = { is_active: Boolean(until), time_enforcement_ends: end }
      const data = { xwa2_fetch_account_reachout_timelock: lock }
      return node('result', {}, Buffer.from(JSON.stringify({ data })))
    },

    md(asked, device) {
      if (asked.tag === 'remove-companion-device') unlink(device)
      return undefined
    },
  }

  /** Whether a phone number has an account, and at which address. */
  function lookUp(user: BinaryNode): BinaryNode {
    const number = String(getBinaryNodeChild(user, 'contact')?.content).replace(/\D/g, '')
    const found = directory.find(number)
    const jid = found?.jid ?? `${number}@s.whatsapp.net`
    return node('user', { jid }, [node('contact', { type: found ? 'in' : 'out' })])
  }

  /** What a client has to know before it writes to somebody. */
  function describe(user: BinaryNode, wanted: string[]): BinaryNode | undefined {
    const jid = jidNormalizedUser(user.attrs.jid)
    const account = directory.at(jid)
    if (!account) return undefined
    const facts = [node('devices', {}, [node('device-list', {}, devicesOf(account))])]
    if (isPnUser(jid)) facts.push(node('lid', { val: account.lid }))
    const told = facts.filter(({ tag }) => wanted.includes(tag))
    return node('user', { jid }, told)
  }

  return (question: BinaryNode, device: Device): BinaryNode => {
    const [asked] = childrenOf(question)
    const answer = asked && answers[question.attrs.xmlns!]?.(asked, device)
    const type = answer?.tag === 'error' ? 'error' : 'result'
    return node('iq', { id: question.attrs.id, from: WHATSAPP, type }, answer && [answer])
  }
}

const devicesOf = ({ devices }: Account): BinaryNode[] => [
  node('device', { id: 0 }),
  ...[...devices.keys()].map(id => node('device', { id, 'key-index': 1 })),
]
