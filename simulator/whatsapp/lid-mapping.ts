import { isLidUser, jidDecode, type SignalKeyStore, type WAMessageKey } from 'baileys'

const userOf = (address: string | undefined | null): string => jidDecode(address ?? undefined)?.user ?? ''

/** The client's own record of which phone number stands behind a LID; it learns from the messages that name both. */
export function createLidMapping(keys: SignalKeyStore) {
  const known = new Map<string, string>()

  return {
    async learns({ remoteJid, remoteJidAlt, participant, participantAlt }: WAMessageKey): Promise<void> {
      const pair = [participant || remoteJid, participantAlt || remoteJidAlt]
      const [lid, phone] = (isLidUser(pair[0] ?? undefined) ? pair : pair.reverse()).map(userOf)
      if (!lid || !phone || known.get(lid) === phone) return
      known.set(lid, phone)
      await keys.set({ 'lid-mapping': { [phone]: lid, [`${lid}_reverse`]: phone } })
    },

    async getPNForLID(address: string): Promise<string | null> {
      const { user = '', device = 0 } = jidDecode(address) ?? {}
      const stored = async () => (await keys.get('lid-mapping', [`${user}_reverse`]))[`${user}_reverse`]
      const phone = known.get(user) ?? (await stored())
      return phone ? `${phone}:${device}@s.whatsapp.net` : null
    },
  }
}
