import { call } from '../../shell.ts'

/** Where the maker's service is reached stays as it is for as long as the application runs. */
export const service = call('get-service')
