import { ActionIcon, Chip, Textarea, Tooltip } from '@mantine/core'
import { IconMicrophone, IconSend, IconX } from '@tabler/icons-react'
import { type KeyboardEvent, useState } from 'react'
import type { ChatMessage } from '../demo/answers.ts'
import { Attach } from './Attach.tsx'
import { Quotation } from './Bubble.tsx'
import type { Person } from './people.ts'
import styles from './phones.module.css'
import { act } from './world.ts'

interface Props {
  instance: string
  customer: Person
  writer: 'customer' | 'owner'
  /** Offers first words for an empty chat. */
  suggesting: boolean
  /** The earlier message that the next one answers. */
  answered?: ChatMessage
  onAnswered: () => void
}

const firstWords = ['Oi, tudo bem?', 'Quanto custa?', 'Vocês abrem amanhã?']

export function Composer({ instance, customer, writer, suggesting, answered, onAnswered }: Props) {
  const [text, setText] = useState('')
  const written = text.trim()

  async function send(content: object) {
    const { number: from, name, isHidden = false } = customer
    const people = { instance, from, name, hidden: isHidden, fromMe: writer === 'owner' }
    setText('')
    if (await act('/api/messages', { ...people, quotes: answered?.id, ...content })) onAnswered()
    else setText(newer => newer || text)
  }

  async function sendFile(file: File) {
    const { name, type } = file
    await send({
      file: { name, mimetype: type || 'application/octet-stream', base64: await base64Of(file) },
      ...(written && { caption: written }),
    })
  }

  function sendOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    if (written) void send({ text: written })
  }

  return (
    <>
      {suggesting && writer === 'customer' && (
        <div className={styles.firstWords}>
          {firstWords.map(words => (
            <Chip key={words} checked={false} size="xs" onChange={() => send({ text: words })}>
              {words}
            </Chip>
          ))}
        </div>
      )}
      {answered && (
        <div className={styles.answered}>
          <Quotation message={answered} />
          <ActionIcon variant="subtle" color="gray" aria-label="Não responder a esta mensagem" onClick={onAnswered}>
            <IconX size={16} />
          </ActionIcon>
        </div>
      )}
      <div className={styles.composer}>
        <Attach writer={writer} onFile={sendFile} onSend={send} />
        <Textarea
          className={styles.grows}
          aria-label="Mensagem"
          placeholder="Mensagem"
          autosize
          maxRows={4}
          radius="lg"
          value={text}
          onChange={event => setText(event.currentTarget.value)}
          onKeyDown={sendOnEnter}
        />
        <Tooltip label="Dizer isto num áudio">
          <ActionIcon
            variant="subtle"
            color="gray"
            size="lg"
            disabled={!written}
            aria-label="Dizer isto num áudio"
            onClick={() => send({ voice: written })}
          >
            <IconMicrophone size={20} />
          </ActionIcon>
        </Tooltip>
        <ActionIcon
          radius="xl"
          size="lg"
          disabled={!written}
          aria-label="Enviar"
          onClick={() => send({ text: written })}
        >
          <IconSend size={18} />
        </ActionIcon>
      </div>
    </>
  )
}

function base64Of(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve((reader.result as string).replace(/^.*?,/, ''))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}
