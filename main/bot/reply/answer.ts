import { apologyFor, isSeen, isTrouble } from '../llm/index.ts'
import { type Attachment, withAttachments } from '../media/index.ts'
import type { Turn } from '../turn.ts'
import { pdfsForStaff } from './fixed-answer.ts'
import type { Said } from './for-staff.ts'
import { type Answering, retryRequest } from './retry.ts'

/** What a customer reads at the end of a turn. */
export interface Outcome {
  /** Why something that he sent gets no answer. */
  excuses: string[]
  /** The answer to everything else. */
  said?: Said
}

/** Has an engine answer a turn, files and all, in one request. */
export function answerTo(turn: Turn, engine: Answering): Promise<Outcome> {
  const left = pdfsForStaff(turn)
  const msgs = turn.heard.map(({ msg }) => msg).filter(msg => !left.includes(msg))
  return withAttachments(msgs, engine.reads, attachments => answerWith(turn, engine, attachments))
}

async function answerWith(turn: Turn, engine: Answering, attachments: Attachment[]): Promise<Outcome> {
  const isAsked = turn.text.trim() || attachments.some(({ failure }) => !failure)
  try {
    const said = isAsked ? await retryRequest(turn, engine, attachments) : undefined
    return { said, excuses: excusesFor(turn, attachments) }
  } catch (failure) {
    const isSeenByModel = ({ file }: Attachment) => file !== undefined && isSeen(file)
    // The service may have refused a file: the rest is answered without them.
    if (isTrouble(failure) || !attachments.some(isSeenByModel)) throw failure
    const others = attachments.map(one => (isSeenByModel(one) ? { ...one, file: undefined, failure } : one))
    return answerWith(turn, engine, others)
  }
}

function excusesFor({ heard, instanceId }: Turn, attachments: Attachment[]): string[] {
  const unheard = heard.flatMap(({ apology, readBefore }) => (readBefore === undefined && apology) || [])
  const failures = new Set(attachments.flatMap(({ failure }) => failure ?? []))
  const unseen = [...failures].flatMap(failure => apologyFor(instanceId, failure, 'file') ?? [])
  return [...new Set([...unheard, ...unseen])]
}
