import { serviceChannels } from './service/channels.ts'

/** What the window can ask for about appointments. */
export function bookingChannels(): void {
  serviceChannels()
}
