import type { WaMessage } from '../../../shared/whatsapp.ts'
import { engineNamed, patience, within } from '../llm/index.ts'
import type { Turn } from '../turn.ts'
import { withAttachments } from './attachments.ts'
import { isPdf } from './files.ts'

const gists = new WeakMap<Turn, Promise<string>>()

/**
 * A customer's words in lower case; where he has sent nothing but files, a description of them. To look at a picture
 * costs a request, so only stages that can do something with it ask, and all of them share the answer.
 */
export function gistOf(turn: Turn): Promise<string> {
  const gist = gists.get(turn) ?? findGist(turn)
  gists.set(turn, gist)
  return gist
}

async function findGist({ text, heard, instanceId, settings }: Turn): Promise<string> {
  if (text.trim()) return text
  const { describeImage, reads } = engineNamed(settings.AI_SELECTED)
  const looksAt = describeImage && reads?.picture ? { picture: reads.picture } : {}
  // Nobody reads a PDF where the owner has one answer to all of them.
  const isRead = (msg: WaMessage) => settings.RESPOSTA_FIXA_PDF !== 'habilitada' || !isPdf(msg)
  return withAttachments(heard.map(({ msg }) => msg).filter(isRead), looksAt, async attachments => {
    const shown = attachments.map(({ file }) => {
      if (!file || file.kind === 'text') return file?.text ?? ''
      return within(patience.beside, () => describeImage!({ content: file.content, instanceId }))
    })
    return (await Promise.all(shown)).join('\n').toLowerCase()
  })
}
