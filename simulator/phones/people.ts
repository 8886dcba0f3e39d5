import { useLocalStorage } from '@mantine/hooks'

export interface Person {
  name: string
  number: string
  /** WhatsApp does not name the number to shops. */
  isHidden?: boolean
}

/** Every account of the application has a phone of its own, whose number follows from the account's name. */
export function shopOf(instance: string): Person {
  if (instance === 'default') return { name: 'Loja', number: '5511999990000' }
  const ending = [...instance].reduce((sum, letter) => (31 * sum + letter.codePointAt(0)!) % 9999, 0) + 1
  return { name: instance, number: `551199999${String(ending).padStart(4, '0')}` }
}

const firstCustomers: Person[] = [
  { name: 'Ana', number: '5511988887777' },
  { name: 'Bruno', number: '5521977776666' },
  { name: 'Clara', number: '5531966665555' },
]

export function useCustomers() {
  const [customers, setCustomers] = useLocalStorage({ key: 'customers', defaultValue: firstCustomers })
  return {
    customers,
    add: (person: Person) => setCustomers(known => [...known.filter(({ number }) => number !== person.number), person]),
    change: (person: Person) => setCustomers(known => known.map(one => (one.number === person.number ? person : one))),
    remove: (person: Person) => setCustomers(known => known.filter(({ number }) => number !== person.number)),
  }
}
