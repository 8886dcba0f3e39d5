import type { InstanceSettings } from '../shared/settings.ts'
import type { WaSession } from '../shared/whatsapp.ts'

/** Every instance's settings as last loaded or saved, by instance id. */
export const settings = new Map<string, InstanceSettings>()

/** Every instance's current WhatsApp session, by instance id; undefined from a close on request to the next session. */
export const socketClients = new Map<string, WaSession | undefined>()

/** The newest console lines, oldest first. */
export const logsArray: string[] = []
