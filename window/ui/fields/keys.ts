import type { InstanceSettings } from '../../../shared/settings.ts'

/** The settings whose values are of a kind. */
export type KeyOf<T> = {
  [K in keyof InstanceSettings]-?: NonNullable<InstanceSettings[K]> extends T ? K : never
}[keyof InstanceSettings]
