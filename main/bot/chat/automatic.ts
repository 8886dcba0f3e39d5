import * as v from 'valibot'
import { keptFile } from '../../storage/index.ts'
import { inBackground } from '../../timing.ts'
import type { ChatAddress } from './chat-map.ts'
import { phoneAnswered, promptness } from './conversation.ts'

// Most shops' phones greet customers, or say that nobody is there. Such texts come as if the owner had written them.
// Nothing marks them; what tells them apart is that nobody writes so much so soon.

const SOON_MS = 3000
const MOST_TYPED_LETTERS = 20

const MOST_TEXTS = 50
const file = keptFile('automatic-texts.json', v.array(v.string()))

/** What phones have sent by themselves; the latest come last. */
let known: string[] | undefined

/** Whether the shop's phone has sent a text by itself. When in doubt it was a person: only one text can be the first. */
export function isAutomatic(chat: ChatAddress, text: string, at: number): boolean {
  if (text.length <= MOST_TYPED_LETTERS) return false
  const { isPrompt, isFirst } = promptness(chat, at, SOON_MS)
  known ??= file.read() ?? []
  const isKnown = known.includes(text)
  if (!isFirst && !(isPrompt && isKnown)) return false
  if (!isKnown) learn(text)
  phoneAnswered(chat)
  return true
}

function learn(text: string): void {
  known = [...known!, text].slice(-MOST_TEXTS)
  inBackground('Mensagem automática do celular não gravada', () => file.write(known!))
}
