import { ActionIcon, Tooltip } from '@mantine/core'
import { IconX } from '@tabler/icons-react'
import type { Activity } from '../demo/answers.ts'
import { Chat } from './Chat.tsx'
import { Phone } from './Phone.tsx'
import type { Person } from './people.ts'
import { useAnswer } from './world.ts'

interface Props {
  person: Person
  instance: string
  shop: Person
  now: string
  linked: boolean
  onRemove: () => void
}

const activities = { composing: 'digitando…', recording: 'gravando áudio…' }

export function CustomerPhone({ person, instance, shop, now, linked, onRemove }: Props) {
  const activity = useAnswer<Activity>(`/api/activity?${new URLSearchParams({ instance, chat: person.number })}`)
  const remove = (
    <Tooltip label="Guardar este telefone">
      <ActionIcon variant="subtle" color="gray" aria-label={`Guardar o telefone de ${person.name}`} onClick={onRemove}>
        <IconX size={16} />
      </ActionIcon>
    </Tooltip>
  )
  return (
    <Phone holder={person} now={now} action={remove}>
      <Chat
        instance={instance}
        customer={person}
        writer="customer"
        partner={shop.name}
        linked={linked}
        activity={activity?.kind ? activities[activity.kind] : undefined}
      />
    </Phone>
  )
}
