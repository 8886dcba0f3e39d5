import { type BinaryNode, getBinaryNodeChild, isPnUser, jidNormalizedUser } from 'baileys'
import type { Account, createDirectory } from './accounts.ts'
import type { Device } from './devices.ts'
import { childrenOf, node, WHATSAPP } from './nodes.ts'
import type { createRules } from './rules.ts'

interface Surroundings {
  directory: ReturnType<typeof createDirectory>
  rules: ReturnType<typeof createRules>
  unlink(device: Device): void
}

/** What there is to say to a question; an error where it is refused. */
type Reply = BinaryNode[]

/** Answers what clients ask WhatsApp itself; about what this world has nothing to say, it says nothing. */
export function createAnswers({ directory, rules, unlink }: Surroundings) {
  const answers: Record<string, (asked: BinaryNode, device: Device) => Reply> = {
    encrypt(asked, device) {
      if (asked.tag === 'count') return [node('count', { value: device.preKeys })]
      if (asked.tag === 'digest') return [node('digest')]
      if (asked.tag === 'registration') device.preKeys += 5
      return [node('list', {}, [])]
    },
    privacy: () => [node('privacy', {}, [node('category', { name: 'readreceipts', value: 'all' })])],
    usync(asked, { account }) {
      const [query, list] = childrenOf(asked)
      const wanted = childrenOf(query!).map(({ tag }) => tag)
      const users = childrenOf(list!)
      if (wanted.includes('contact') && !rules.mayLookUp(account, users)) return [tooMuch()]
      return [
        node('usync', {}, [
          node(
            'list',
            {},
            users.flatMap(user => entry(user, wanted)),
          ),
        ]),
      ]
    },
    'w:sync:app:state': asked => [
      node(
        'sync',
        {},
        childrenOf(asked).map(({ attrs }) => node('collection', { name: attrs.name, version: attrs.version })),
      ),
    ],
    'w:mex': (_, { account }) => [node('result', {}, Buffer.from(JSON.stringify({ data: lockOf(account) })))],
    md(_, device) {
      unlink(device)
      return []
    },
  }

  /** What is known of a user that a client asks for by address or by number. */
  function entry(user: BinaryNode, wanted: string[]): BinaryNode[] {
    if (wanted.includes('contact')) {
      const number = String(getBinaryNodeChild(user, 'contact')?.content).replace(/\D/g, '')
      const found = directory.find(number)
      const jid = found?.jid ?? `${number}@s.whatsapp.net`
      return [node('user', { jid }, [node('contact', { type: found ? 'in' : 'out' })])]
    }
    const jid = jidNormalizedUser(user.attrs.jid)
    const account = directory.at(jid)
    if (!account) return []
    const facts: Record<string, () => BinaryNode> = {
      devices: () => node('devices', {}, [node('device-list', {}, devicesOf(account))]),
      lid: () => node('lid', { val: isPnUser(jid) ? account.lid : undefined }),
    }
    return [
      node(
        'user',
        { jid },
        wanted.flatMap(fact => facts[fact]?.() ?? []),
      ),
    ]
  }

  function lockOf(account: Account) {
    const until = rules.lockedUntil(account)
    const lock = { is_active: Boolean(until), time_enforcement_ends: until && String(Math.floor(until / 1000)) }
    return { xwa2_fetch_account_reachout_timelock: lock }
  }

  return (question: BinaryNode, device: Device): BinaryNode => {
    const [asked] = childrenOf(question)
    const reply = (asked && answers[question.attrs.xmlns!]?.(asked, device)) ?? []
    const type = reply[0]?.tag === 'error' ? 'error' : 'result'
    return node('iq', { id: question.attrs.id, from: WHATSAPP, type }, reply)
  }
}

const tooMuch = () => node('error', { code: 429, text: 'rate-overlimit' })

const devicesOf = ({ devices }: Account): BinaryNode[] => [
  node('device', { id: 0 }),
  ...[...devices.keys()].map(id => node('device', { id, 'key-index': 1 })),
]
