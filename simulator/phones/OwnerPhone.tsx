/*
 * Draws the shop owner's phone, whose screen depends on two things: whether the account is linked,
 * and which customer is open. Unlinked it shows pairing, linked it shows the list of chats, and a
 * chosen customer replaces that list with a chat written as the owner. The menu beside the holder
 * posts connection commands through act, which fetches the watched answers again after a success.
 */
import { ActionIcon, Avatar, Badge, Menu, Text, UnstyledButton } from '@mantine/core'
import { IconChevronRight, IconDeviceMobileOff, IconDotsVertical, IconWifiOff } from '@tabler/icons-react'
import { useState } from 'react'
import { readableNumber } from '../../shared/phone-numbers.ts'
import type { InstanceState } from '../demo/answers.ts'
import { Chat } from './Chat.tsx'
import { Pairing } from './Pairing.tsx'
import { Phone } from './Phone.tsx'
import type { Person } from './people.ts'
import styles from './phones.module.css'
import { act } from './world.ts'

interface Props {
  instance: string
  shop: Person
  /**
   * Its status tells whether the line is up, which is separate from linked: a linked phone can be
   * without a line.
   */
  account: InstanceState
  now: string
  linked: boolean
  customers: Person[]
}

export function OwnerPhone({ instance, shop, account, now, linked, customers }: Props) {
  // Undefined means the list is showing. The choice lives here and not in the chat, so it outlasts
  // an unlinking and the same chat returns after pairing.
  const [open, setOpen] = useState<Person>()
  return (
    <Phone holder={shop} now={now} action={linked && <Line instance={instance} account={account} />}>
      {!linked && <Pairing instance={instance} shop={shop} account={account} />}
      {linked && !open && <ChatList customers={customers} onOpen={setOpen} />}
      {linked && open && (
        <Chat
          instance={instance}
          customer={open}
          writer="owner"
          partner={open.name}
          linked
          onBack={() => setOpen(undefined)}
        />
      )}
    </Phone>
  )
}

function Line({ instance, account }: { instance: string; account: InstanceState }) {
  // Each status other than "open" shows the yellow badge.
  const online = account.status === 'open'
  return (
    <>
      <Badge variant="light" color={online ? 'lime' : 'yellow'}>
        {online ? 'Online' : 'Sem linha'}
      </Badge>
      <Menu position="bottom-end">
        <Menu.Target>
          <ActionIcon variant="subtle" color="gray" aria-label="Aparelho conectado">
            <IconDotsVertical size={18} />
          </ActionIcon>
        </Menu.Target>
        <Menu.Dropdown>
          <Menu.Label>Aparelho conectado: Pexaro</Menu.Label>
          <Menu.Item leftSection={<IconWifiOff size={16} />} onClick={() => act('/api/drop', { instance })}>
            Derrubar a conexão
          </Menu.Item>
          <Menu.Item
            color="red"
            leftSection={<IconDeviceMobileOff size={16} />}
            onClick={() => act('/api/unlink', { instance })}
          >
            Desconectar o aparelho
          </Menu.Item>
        </Menu.Dropdown>
      </Menu>
    </>
  )
}

/**
 * Rows are keyed by number, so two customers may share a name but not a number.
 */
function ChatList({ customers, onOpen }: { customers: Person[]; onOpen: (person: Person) => void }) {
  return (
    <div className={styles.chatList}>
      <Text fw={700} size="lg" px="md" py="sm">
        Conversas
      </Text>
      {customers.map(person => (
        <UnstyledButton key={person.number} className={styles.chatEntry} onClick={() => onOpen(person)}>
          <Avatar name={person.name} color="initials" />
          <div className={styles.grows}>
            <Text fw={500}>{person.name}</Text>
            <Text size="xs" c="dimmed">
              {readableNumber(person.number)}
            </Text>
          </div>
          <IconChevronRight size={16} />
        </UnstyledButton>
      ))}
    </div>
  )
}
