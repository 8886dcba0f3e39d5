import { config } from '../../../config.ts'

/** An installation that Google does not know can neither link nor use an account. */
export const isConfigured = (): boolean => Boolean(config.PEXARO_GOOGLE_CLIENT_ID && config.PEXARO_GOOGLE_CLIENT_SECRET)
