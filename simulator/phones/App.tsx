import { Alert, Anchor, Button, Group, SegmentedControl, Text } from '@mantine/core'
import { IconAppWindow, IconPlugConnectedX } from '@tabler/icons-react'
import { useState } from 'react'
import { accountName } from '../../shared/instances.ts'
import type { InstanceState, State } from '../demo/answers.ts'
import { Agenda } from './Agenda.tsx'
import { CustomerPhone } from './CustomerPhone.tsx'
import { NewCustomer } from './NewCustomer.tsx'
import { OwnerPhone } from './OwnerPhone.tsx'
import { type Person, shopOf, useCustomers } from './people.ts'
import styles from './phones.module.css'
import { TimeMachine } from './TimeMachine.tsx'
import { useAnswer, useReachable } from './world.ts'

export function App() {
  const state = useAnswer<State>('/api/state')
  const reachable = useReachable()
  const [chosen, choose] = useState('default')
  if (!state) return reachable ? null : <WorldEnded />

  const accounts = Object.keys(state.instances)
  const instance = accounts.includes(chosen) ? chosen : 'default'
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        <Group gap="sm">
          <Text fw={700}>Pexaro</Text>
          <Text c="dimmed" visibleFrom="lg">
            Um WhatsApp de faz de conta: escreva como cliente ou como a loja.
          </Text>
        </Group>
        <Group gap="md">
          {accounts.length > 1 && (
            <SegmentedControl
              size="xs"
              data={accounts.map(id => ({ value: id, label: accountName(id) }))}
              value={instance}
              onChange={choose}
              aria-label="Conta da loja"
            />
          )}
          <TimeMachine now={state.now} />
          <Button component="a" href={state.window} target="pexaro" size="xs" leftSection={<IconAppWindow size={16} />}>
            Abrir o Pexaro
          </Button>
        </Group>
      </header>
      {!reachable && <WorldEnded />}
      <main className={styles.stage}>
        <Phones
          key={instance}
          instance={instance}
          shop={shopOf(instance)}
          account={state.instances[instance]!}
          now={state.now}
        />
      </main>
    </div>
  )
}

interface PhonesProps {
  instance: string
  shop: Person
  account: InstanceState
  now: string
}

function Phones({ instance, shop, account, now }: PhonesProps) {
  const { customers, add, change, remove } = useCustomers()
  const linked = useLinked(account)
  return (
    <>
      <OwnerPhone instance={instance} shop={shop} account={account} now={now} linked={linked} customers={customers} />
      <Agenda />
      {customers.map(person => (
        <CustomerPhone
          key={person.number}
          person={person}
          instance={instance}
          shop={shop}
          now={now}
          linked={linked}
          onChange={change}
          onRemove={() => remove(person)}
        />
      ))}
      <NewCustomer onAdd={add} />
    </>
  )
}

/** A line that dropped is still linked; only a new code to scan says that it is not. */
function useLinked({ status, qr }: InstanceState): boolean {
  const [linked, setLinked] = useState(status === 'open')
  const news = qr ? false : status === 'open' || linked
  if (news !== linked) setLinked(news)
  return news
}

function WorldEnded() {
  return (
    <Alert color="red" icon={<IconPlugConnectedX />} title="A demonstração terminou" m="md">
      Inicie-a de novo com <code>npm run demo</code>. <Anchor onClick={() => location.reload()}>Recarregar</Anchor>
    </Alert>
  )
}
