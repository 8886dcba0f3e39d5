export { createNetwork } from './network.ts'
export type {
  Chat,
  ClosingCode,
  Instance,
  Message,
  Network,
  Phone,
  Sendable,
} from './types.ts'
export { closingCodes } from './types.ts'
