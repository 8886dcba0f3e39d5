import type { World } from '../../../simulator/index.ts'
import { voiceNote } from '../../../simulator/services/index.ts'

/** Somebody who waits for each answer before writing again. */
export function customerOf(world: World, number: string, name: string) {
  const phone = world.phone(number, name)
  const answerTo = async (content: Parameters<typeof phone.sends>[0]) => {
    const heard = phone.received.length
    await phone.sends(content)
    await world.passes('40s')
    return phone.received.slice(heard).join('\n')
  }
  const writes = (text: string) => answerTo({ text })
  const says = (text: string) => answerTo({ audio: voiceNote(text), ptt: true, mimetype: 'audio/ogg; codecs=opus' })
  return { writes, says, writesAll: oneByOne(writes), saysAll: oneByOne(says) }
}

/** Gives the answer to the last one. */
const oneByOne =
  (tells: (text: string) => Promise<string>) =>
  async (...texts: string[]) => {
    let answer = ''
    for (const text of texts) answer = await tells(text)
    return answer
  }
