import { ActionIcon, Avatar, Text } from '@mantine/core'
import { IconChevronLeft } from '@tabler/icons-react'
import { Fragment, useState } from 'react'
import type { ChatMessage } from '../demo/answers.ts'
import { Bubble } from './Bubble.tsx'
import { Composer } from './Composer.tsx'
import type { Person } from './people.ts'
import styles from './phones.module.css'
import { dayOf } from './time.ts'
import { useAnswer } from './world.ts'

interface Props {
  instance: string
  customer: Person
  /** The person who holds the phone. */
  writer: 'customer' | 'owner'
  partner: string
  /** What the partner is doing, in words. */
  activity?: string
  /** Without a line nobody can write. */
  linked: boolean
  onBack?: () => void
}

export function Chat({ instance, customer, writer, partner, activity, linked, onBack }: Props) {
  const query = new URLSearchParams({ instance, chat: customer.number })
  const messages = useAnswer<ChatMessage[]>(`/api/messages?${query}`) ?? []
  const [answered, setAnswered] = useState<ChatMessage>()
  return (
    <>
      <div className={styles.chatHeader}>
        {onBack && (
          <ActionIcon variant="subtle" color="gray" aria-label="Voltar às conversas" onClick={onBack}>
            <IconChevronLeft size={20} />
          </ActionIcon>
        )}
        <Avatar name={partner} color="initials" size="sm" />
        <div className={styles.grows}>
          <Text size="sm" fw={600} truncate>
            {partner}
          </Text>
          <Text size="xs" c="lime" aria-live="polite">
            {activity}
          </Text>
        </div>
      </div>
      <Messages messages={messages} writer={writer} typing={activity !== undefined} onAnswer={setAnswered} />
      {linked ? (
        <Composer
          instance={instance}
          customer={customer}
          writer={writer}
          suggesting={messages.length === 0}
          answered={answered}
          onAnswered={() => setAnswered(undefined)}
        />
      ) : (
        <Text className={styles.noLine}>O Pexaro está sem o WhatsApp da loja. Leia o QR code no telefone dela.</Text>
      )}
    </>
  )
}

interface MessagesProps {
  messages: ChatMessage[]
  writer: string
  typing: boolean
  onAnswer: (message: ChatMessage) => void
}

function Messages({ messages, writer, typing, onAnswer }: MessagesProps) {
  return (
    <div className={styles.messages}>
      <div role="log">
        {messages.map((message, index) => (
          <Fragment key={message.id}>
            {dayOf(message.at) !== (index > 0 && dayOf(messages[index - 1]!.at)) && (
              <div className={styles.day}>{dayOf(message.at)}</div>
            )}
            <Bubble
              message={message}
              quoted={message.quotes ? messages.find(({ id }) => id === message.quotes) : undefined}
              mine={(message.from === 'customer') === (writer === 'customer')}
              reader={writer}
              onAnswer={onAnswer}
            />
          </Fragment>
        ))}
        {typing && (
          <div className={styles.typing} aria-hidden>
            <i />
            <i />
            <i />
          </div>
        )}
      </div>
    </div>
  )
}
