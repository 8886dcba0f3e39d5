export { createNetwork } from './network.ts'
export type {
  Addressing,
  Ban,
  Chat,
  ClosingCode,
  Group,
  Instance,
  Limits,
  Message,
  Network,
  Phone,
  Sendable,
} from './types.ts'
export { closingCodes } from './types.ts'
