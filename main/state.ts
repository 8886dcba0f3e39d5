import type { InstanceSettings } from '../shared/settings.ts'
import type { WaSession } from '../shared/whatsapp.ts'

/** Every account's settings as last loaded or saved, by account id. */
export const settings = new Map<string, InstanceSettings>()

/** Every account's latest WhatsApp session, by account id. Where it is undefined, the window's button opens a new one. */
export const socketClients = new Map<string, WaSession | undefined>()

/** The newest console lines, oldest first. */
export const logsArray: string[] = []
