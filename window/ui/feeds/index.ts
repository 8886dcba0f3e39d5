export { service } from './service.ts'
export { TokenField } from './TokenField.tsx'
