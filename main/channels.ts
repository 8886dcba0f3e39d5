import { bookingChannels } from './bot/booking/channels.ts'
import { campaignChannels } from './bot/campaigns/channels.ts'
import { feedChannels } from './bot/feeds/channels.ts'
import { followUpChannels } from './bot/followup/channels.ts'
import { ratingChannels } from './bot/rating/channels.ts'
import { trainingChannels } from './bot/training/channels.ts'
import { fileChannels } from './files/index.ts'
import { instanceChannels } from './instances/index.ts'
import { settingsChannels } from './settings/index.ts'
import { applicationChannels } from './shell/index.ts'
import { connectionChannels } from './whatsapp/sessions/index.ts'

/** What the window can ask for: each feature registers the handlers of its own channels. */
const features = [
  applicationChannels,
  settingsChannels,
  fileChannels,
  instanceChannels,
  connectionChannels,
  bookingChannels,
  campaignChannels,
  feedChannels,
  followUpChannels,
  ratingChannels,
  trainingChannels,
]

export function registerChannels(): void {
  for (const register of features) register()
}
