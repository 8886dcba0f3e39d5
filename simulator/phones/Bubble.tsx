import { ActionIcon, Anchor } from '@mantine/core'
import {
  IconAddressBook,
  IconArrowBackUp,
  IconFileText,
  IconListCheck,
  IconRobot,
  IconShoppingCart,
  IconTag,
} from '@tabler/icons-react'
import { memo, type ReactNode } from 'react'
import type { ChatMessage } from '../demo/answers.ts'
import { wordsOf } from '../services/words.ts'
import styles from './phones.module.css'
import { timeOf } from './time.ts'
import { VoiceNote } from './VoiceNote.tsx'

interface Props {
  message: ChatMessage
  /** What it answers. */
  quoted?: ChatMessage
  mine: boolean
  reader: string
  onAnswer: (message: ChatMessage) => void
}

type Show = (message: ChatMessage, source: string) => ReactNode

const media: Partial<Record<ChatMessage['kind'], Show>> = {
  image: (message, source) => (
    <a href={source} download={message.fileName ?? 'foto'}>
      <img src={source} alt={message.caption ?? 'Foto'} />
    </a>
  ),
  sticker: (_, source) => <img src={source} alt="Figurinha" width={120} />,
  // biome-ignore lint/a11y/useMediaCaption: a customer's video has none
  video: (_, source) => <video src={source} controls />,
  audio: (message, source) => <VoiceNote source={source} words={spokenIn(message)} />,
  voice: (message, source) => <VoiceNote source={source} words={spokenIn(message)} />,
  document: (message, source) => (
    <Anchor className={styles.document} href={source} download={message.fileName ?? 'documento'}>
      <IconFileText size={28} />
      {message.fileName ?? 'Documento'}
    </Anchor>
  ),
  contact: () => <IconAddressBook size={20} />,
  order: () => <IconShoppingCart size={20} />,
  poll: () => <IconListCheck size={20} />,
  product: () => <IconTag size={20} />,
}

function spokenIn({ base64 = '' }: ChatMessage): string | undefined {
  return wordsOf(Uint8Array.from(atob(base64), letter => letter.charCodeAt(0)))
}

/** Text with its *bold* parts. */
function Words({ text = '' }: { text?: string }) {
  const parts = text.split(/\*(\S(?:[^*\n]*\S)?)\*/)
  // biome-ignore lint/suspicious/noArrayIndexKey: a part is known by its place
  return text && <p>{parts.map((part, index) => (index % 2 ? <b key={index}>{part}</b> : part))}</p>
}

const kinds: Partial<Record<ChatMessage['kind'], string>> = {
  image: 'Foto',
  voice: 'Áudio',
  audio: 'Áudio',
  video: 'Vídeo',
}

/** The message that another one answers, in a line. */
export const Quotation = ({ message: { text, caption, fileName, kind } }: { message: ChatMessage }) => (
  <blockquote className={styles.quotation}>{text || caption || fileName || kinds[kind] || 'Mensagem'}</blockquote>
)

export const Bubble = memo(function Bubble({ message, quoted, mine, reader, onAnswer }: Props) {
  const source = `data:${message.mimetype ?? 'application/octet-stream'};base64,${message.base64 ?? ''}`
  return (
    <div className={styles.bubble} data-mine={mine || undefined}>
      {quoted && <Quotation message={quoted} />}
      {media[message.kind]?.(message, source)}
      <Words text={message.text ?? message.caption} />
      {message.warning && <em>{message.warning}</em>}
      <small>
        <ActionIcon
          variant="transparent"
          color="gray"
          size={14}
          aria-label="Responder"
          onClick={() => onAnswer(message)}
        >
          <IconArrowBackUp />
        </ActionIcon>
        {reader === 'owner' && message.from === 'app' && <IconRobot size={13} aria-label="Escrita pelo Pexaro" />}
        {timeOf(message.at)}
      </small>
    </div>
  )
})
