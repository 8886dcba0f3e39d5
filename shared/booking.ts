import * as v from 'valibot'
import type { GoogleAccount, InstanceSettings } from './settings.ts'

export const bookingMessages = {
  /** Opens the page on which Google accounts are linked with an account and removed. */
  'open-url-google': v.tuple([v.string()]),
}

export const bookingCalls = {
  'booking-setup': v.tuple([]),
  /** Asks Google whether an account's refresh token still counts. */
  'google-access': v.tuple([v.string()]),
  /** Asks the owner for the e-mail address of an account at the booking service. */
  'open-email-dialog': v.tuple([]),
  /** Asks for that account's password, and the booking service whether the two belong together. */
  'validar-email-licenca': v.tuple([v.string()]),
}

export interface BookingAnswers {
  'booking-setup': BookingSetup
  /** The call fails when Google cannot be reached. */
  'google-access': boolean
  /** Null when the owner gives none. */
  'open-email-dialog': string | null
  /** The call fails when the owner gives no password, or when the service is away. */
  'validar-email-licenca': boolean
}

/** Which calendars this installation can use, and the file in which it is told how. */
interface BookingSetup {
  google: boolean
  tavrel: boolean
  file: string
}

/** The account whose calendar takes the bookings; empty where there is none. */
export const bookingAccount = (settings: InstanceSettings): string =>
  settings.TIPO_CALENDARIO === 'tavrel' ? settings.CONTA_TAVREL_SELECIONADA : settings.CONTA_GOOGLE_SELECIONADA

/** A Google account as the one that takes them. */
export const selectingAccount = (account?: GoogleAccount): Partial<InstanceSettings> => ({
  CONTA_GOOGLE_SELECIONADA: account?.email ?? '',
  GOOGLE_ACCESS_TOKEN: account?.acessToken ?? '',
  GOOGLE_REFRESH_TOKEN: account?.refreshToken ?? '',
})
