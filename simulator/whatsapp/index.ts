export { createNetwork } from './network.ts'
export type { Addressing, Chat, Group, Instance, Message, Network, Phone, Sendable } from './types.ts'
