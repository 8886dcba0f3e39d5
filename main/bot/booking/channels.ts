import { config, environmentFile } from '../../config.ts'
import { onCall } from '../../shell/index.ts'
import { googleChannels, isConfigured } from './google/channels.ts'
import { serviceChannels } from './service/channels.ts'

/** What the window can ask for about appointments. */
export function bookingChannels(): void {
  onCall('booking-setup', () => ({
    google: isConfigured(),
    tavrel: Boolean(config.PEXARO_BOOKING_URL),
    file: environmentFile,
  }))
  googleChannels()
  serviceChannels()
}
