import type { InstanceSettings } from '../../../../shared/settings.ts'
import { createOrder } from '../../../timing.ts'
import { type EventDraft, findBlocking, type GoogleEvent, insertEvent } from './events.ts'
import { isRefusal } from './requests.ts'

const inOrderOf = createOrder()

/** Runs what enters events into one account's calendar in order: the test of an hour and its booking belong together. */
export const inOrder = <T>(settings: InstanceSettings, work: () => Promise<T>): Promise<T> =>
  inOrderOf(settings.CONTA_GOOGLE_SELECIONADA, work)

/** Enters an event where its time is free. `movedId` is the event whose place it takes. */
export async function enter(
  token: string,
  draft: EventDraft,
  movedId?: string,
): Promise<GoogleEvent | 'taken' | 'refused'> {
  const blocking = await findBlocking(token, draft.slot, movedId)
  // An earlier attempt may have entered it, and only the answer was lost.
  const entered = blocking.find(event => isSame(event, draft))
  if (entered) return entered
  if (blocking.length > 0) return 'taken'
  try {
    return await insertEvent(token, draft)
  } catch (error) {
    if (!isRefusal(error)) throw error
    console.error('❌ O Google recusou o evento:', error)
    return 'refused'
  }
}

const isSame = (event: GoogleEvent, { summary, slot }: EventDraft): boolean =>
  event.summary === summary && Date.parse(event.start.dateTime ?? '') === Date.parse(slot.dataInicio)
