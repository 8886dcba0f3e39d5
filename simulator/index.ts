import type { InstanceSettings } from '../shared/settings.ts'
import type { Clock } from './clock.ts'
import type { Services } from './services/index.ts'
import type { Network, Phone } from './whatsapp/index.ts'
import type { WindowClient } from './window.ts'

export interface WorldOptions {
  /** What differs from the defaults in the settings of the instance "default". */
  settings?: Partial<InstanceSettings>
  /** The models' next answers, in order. */
  answers?: string[]
  /** A home folder to go on with; without one the world makes its own and removes it in the end. */
  home?: string
  /** False leaves the instance "default" without a phone. */
  paired?: boolean
  /** What the clock shows at the start. */
  now?: Date | string
  /** Further settings of the installation. */
  environment?: Record<string, string>
}

/** The application in a world of its own: phones, model services, the window and the clock. */
export interface World {
  home: string
  network: Network
  services: Services
  clock: Clock
  /** The address of the application's page, ready to open. */
  windowAddress: string
  /** The phone that the instance "default" is paired with. */
  owner: Phone
  phone(number: string, name?: string): Phone
  window: WindowClient
  /** The application's settings as the window would save them. */
  saveSettings(changes: Partial<InstanceSettings>, instanceId?: string): Promise<void>
  passes(duration: number | string): Promise<void>
  ends(): Promise<void>
}
