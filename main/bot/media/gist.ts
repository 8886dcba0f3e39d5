import type { WaMessage } from '../../../shared/whatsapp.ts'
import { engineNamed } from '../llm/index.ts'
import type { Turn } from '../turn.ts'
import { withAttachments } from './attachments.ts'
import { bringsFile } from './content.ts'

/** What the files of each message show, once somebody has wanted to know. */
const shown = new WeakMap<WaMessage, Promise<string>>()

/**
 * What a customer says, in lower case; where he has sent nothing but files, what they show. To look at a picture costs a
 * request, so only who can do something with it asks.
 */
export async function gistOf(turn: Turn): Promise<string> {
  if (turn.text.trim()) return turn.text
  const texts: string[] = []
  for (const { msg } of turn.heard.filter(({ msg }) => bringsFile(msg))) {
    const looks = shown.get(msg) ?? whatIsShown(turn, msg)
    shown.set(msg, looks)
    texts.push(await looks)
  }
  return texts.join('\n').toLowerCase()
}

const MOST_BYTES = 20 * 2 ** 20

async function whatIsShown({ instanceId, settings }: Turn, msg: WaMessage): Promise<string> {
  const describe = engineNamed(settings.AI_SELECTED).describeImage
  const reads = describe && { picture: MOST_BYTES }
  try {
    return await withAttachments([msg], reads, async attachments => {
      const file = attachments.find(({ id }) => id === msg.key.id)?.file
      if (!file || file.kind === 'text') return file?.text ?? ''
      return describe!({ content: file.content, instanceId })
    })
  } catch (error) {
    console.error('❌ Ninguém sabe o que o cliente enviou:', error)
    return ''
  }
}
