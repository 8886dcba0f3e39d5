import * as v from 'valibot'

export const bookingCalls = {
  /** Asks the owner for the e-mail address of an account at the booking service. */
  'open-email-dialog': v.tuple([]),
  /** Asks for that account's password, and the booking service whether the two belong together. */
  'validar-email-licenca': v.tuple([v.string()]),
}

export interface BookingAnswers {
  /** Null when the owner gives none. */
  'open-email-dialog': string | null
  /** The call fails when the owner gives no password, or when the service is away. */
  'validar-email-licenca': boolean
}
