/*
 * Draws one customer's phone: the shared frame with two buttons beside the holder, and a chat with
 * the shop written from the customer's side. It keeps no state of its own; changes to the person
 * and the phone's removal go up through callbacks, while the chat's activity comes from the polled
 * answers.
 */
import { ActionIcon, Tooltip } from '@mantine/core'
import { IconEye, IconEyeOff, IconX } from '@tabler/icons-react'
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
  /**
   * Receives a whole copy of the person with isHidden reversed; the number stays, since stored
   * customers are matched by it.
   */
  onChange: (person: Person) => void
  onRemove: () => void
}

const activities = { composing: 'digitando…', recording: 'gravando áudio…' }

export function CustomerPhone({ person, instance, shop, now, linked, onChange, onRemove }: Props) {
  // Undefined until the first answer arrives. The path is also the cache key, so equal parameters
  // share one entry.
  const activity = useAnswer<Activity>(`/api/activity?${new URLSearchParams({ instance, chat: person.number })}`)
  const { isHidden, name } = person
  const HiddenIcon = isHidden ? IconEyeOff : IconEye
  const actions = (
    <>
      <Tooltip label={isHidden ? 'A loja não vê o número' : 'A loja vê o número'}>
        <ActionIcon
          variant="subtle"
          color="gray"
          aria-label={`Esconder da loja o número de ${name}`}
          aria-pressed={Boolean(isHidden)}
          onClick={() => onChange({ ...person, isHidden: !isHidden })}
        >
          <HiddenIcon size={16} />
        </ActionIcon>
      </Tooltip>
      <Tooltip label="Guardar este telefone">
        <ActionIcon variant="subtle" color="gray" aria-label={`Guardar o telefone de ${name}`} onClick={onRemove}>
          <IconX size={16} />
        </ActionIcon>
      </Tooltip>
    </>
  )
  return (
    <Phone holder={person} now={now} action={actions}>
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
