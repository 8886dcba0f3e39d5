import type { InstanceSettings } from '../../shared/settings.ts'
import type { World } from '../index.ts'

const key = 'key-of-the-demo'
const equipped = new Set<string>()

/** Gives an account that is used for the first time valid keys, and a shop that can be booked. */
export async function equip({ saveSettings, services, bookings }: World, instanceId: string): Promise<void> {
  if (equipped.has(instanceId)) return
  equipped.add(instanceId)
  const shop = shopName(instanceId)
  const email = `${shop}@example.com`
  const { business } = bookings
  if (!business.some(one => one.email === email)) {
    business.push({ slug: shop, uid: shop, email, user_id: business.length + 1, holidays: [] })
  }
  const keys = {
    OPENAI_KEY: key,
    GEMINI_KEY: key,
    GROK_API_KEY: key,
    ONDRIX_API_KEY: key,
    ASAAS_KEY: key,
  }
  await saveSettings(
    settings => ({
      ...keys,
      ONDRIX_URL: services.addresses.ondrix,
      ...(!settings.CONTA_GOOGLE_SELECIONADA && bookable(email, settings)),
    }),
    instanceId,
  )
}

const shopName = (instanceId: string) =>
  instanceId === 'default' ? 'loja' : instanceId.normalize('NFD').toLowerCase().replace(/\W/g, '') || 'filial'

/**
 * A Google account, an account of the booking service, and hours; whether the shop takes bookings is its owner's say.
 */
const bookable = (email: string, { DIAS_ATIVOS, HORARIOS }: InstanceSettings): Partial<InstanceSettings> => ({
  CONTAS_GOOGLE: [{ email, acessToken: key, refreshToken: `key-${email}` }],
  CONTA_GOOGLE_SELECIONADA: email,
  CONTAS_TAVREL: [{ email }],
  CONTA_TAVREL_SELECIONADA: email,
  DIAS_ATIVOS: { ...DIAS_ATIVOS, ...onWorkdays(true) },
  HORARIOS: { ...HORARIOS, ...onWorkdays({ inicio: '09:00', fim: '18:00' }) },
})

const onWorkdays = <T>(value: T) => ({ segunda: value, terca: value, quarta: value, quinta: value, sexta: value })
