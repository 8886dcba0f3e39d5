import { call } from '../../shell.ts'

/** What the installation can do stays as it is for as long as the application runs. */
export const setup = call('booking-setup')
