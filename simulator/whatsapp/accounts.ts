import { type BinaryNode, isLidUser, jidNormalizedUser, type WAMessageContent } from 'baileys'
import type { Session } from './session.ts'
import type { Phone } from './types.ts'

/** A phone number's place on WhatsApp. */
export interface Account extends Pick<Phone, 'number' | 'name' | 'lid' | 'addressing' | 'hasAccount' | 'disappearing'> {
  jid: string
  /** What is linked to the phone, by device number. */
  devices: Map<number, Device>
  /** An instance of the application has been linked to it. */
  isShop: boolean
}

/** A device linked to a phone: for WhatsApp, an instance of the application is one. */
export interface Device {
  account: Account
  id: number
  session?: Session
  /** What came in while it was away. */
  missed: Delivery[]
  /** The phone numbers behind the LIDs that it has seen beside each other; both as users, without a server. */
  phoneBehind: Map<string, string>
}

export const newDevice = (account: Account, id: number): Device => ({ account, id, missed: [], phoneBehind: new Map() })

export interface Delivery {
  stanza: BinaryNode['attrs']
  /** Absent when the device cannot decrypt it. */
  content?: WAMessageContent
}

/** Everybody's accounts. A number that nobody has named yet has one if it can be a phone number at all. */
export function createDirectory() {
  const accounts = new Map<string, Account>()
  const byLid = new Map<string, Account>()

  function account(number: string): Account {
    const known = accounts.get(number)
    if (known) return known
    const added: Account = {
      number,
      name: '',
      jid: `${number}@s.whatsapp.net`,
      lid: `1${[...number].reverse().join('').padStart(14, '0')}@lid`,
      addressing: 'lid',
      hasAccount: isPhoneNumber(number),
      disappearing: false,
      devices: new Map(),
      isShop: false,
    }
    accounts.set(number, added)
    byLid.set(added.lid, added)
    return added
  }

  /** Brazilian accounts are found with and without the ninth digit. */
  function find(number: string): Account | undefined {
    const found = accounts.get(number) ?? accounts.get(otherForm(number)) ?? account(number)
    return found.hasAccount ? found : undefined
  }

  function at(address: string): Account | undefined {
    const exact = jidNormalizedUser(address)
    const found = isLidUser(address) ? byLid.get(exact) : find(exact.replace(/@.*/, ''))
    // A number in its other form leads to nobody.
    return found?.hasAccount && [found.lid, found.jid].includes(exact) ? found : undefined
  }

  return { account, find, at, all: () => [...accounts.values()] }
}

const isPhoneNumber = (number: string): boolean => /^(55[1-9]{2}9?\d{8}|(?!55)[1-9]\d{7,14})$/.test(number)

function otherForm(number: string): string {
  const [, area, rest] = /^(55\d\d)9?(\d{8})$/.exec(number) ?? []
  if (!area) return number
  return number.length === 13 ? `${area}${rest}` : `${area}9${rest}`
}
