import * as v from 'valibot'
import { config } from '../../../config.ts'
import { askJson, type JsonService } from '../../util/index.ts'

/** The address of a place at Google, such as "oauth2.googleapis.com/token". */
export const googleAddress = (place: string): string =>
  config.PEXARO_GOOGLE_URL ? `${config.PEXARO_GOOGLE_URL}/${place}` : `https://${place}`

const google: JsonService = {
  name: 'O Google',
  /** The accounts name a failure at once, the calendar in a list. */
  code: v.pipe(
    v.object({ error: v.union([v.string(), v.object({ errors: v.array(v.object({ reason: v.string() })) })]) }),
    v.transform(({ error }) => (typeof error === 'string' ? error : (error.errors[0]?.reason ?? ''))),
  ),
  isRepeatable: true,
}

/** Each request must do no harm when it arrives twice. */
export const askGoogle = <Answer>(address: string, answer: v.GenericSchema<unknown, Answer>, request?: RequestInit) =>
  askJson(google, address, answer, request)
