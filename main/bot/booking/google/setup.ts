import { config } from '../../../config.ts'

/** Whether this installation is known to Google; without that no account can be linked or used. */
export const isConfigured = (): boolean => Boolean(config.PEXARO_GOOGLE_CLIENT_ID && config.PEXARO_GOOGLE_CLIENT_SECRET)
