export type { Addressing, Chat, Group, Instance, Message, Network, Phone } from './types.ts'
