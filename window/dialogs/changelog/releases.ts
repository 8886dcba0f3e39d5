import type { TextKey } from '../../i18n/index.ts'

interface Release {
  version: string
  changes: { icon: string; title: TextKey; content: TextKey }[]
}

/** What past releases brought, newest first. The texts stand in `window/i18n`, in each of its languages. */
export const releases: Release[] = [
  {
    version: '4.2.1',
    changes: [
      { icon: '📱', title: 'version42.phone', content: 'version42.phoneText' },
      { icon: '📋', title: 'version42.prices', content: 'version42.pricesText' },
    ],
  },
  {
    version: '4.1.3',
    changes: [{ icon: '📅', title: 'version413.booking', content: 'version413.bookingText' }],
  },
  {
    version: '4.1.2',
    changes: [{ icon: '📅', title: 'version412.booking', content: 'version412.bookingText' }],
  },
  {
    version: '4.1.1',
    changes: [{ icon: '📅', title: 'version411.booking', content: 'version411.bookingText' }],
  },
  {
    version: '4.1.0',
    changes: [
      { icon: '🧭', title: 'version41.foreseeable', content: 'version41.foreseeableText' },
      { icon: '📅', title: 'version41.booking', content: 'version41.bookingText' },
      { icon: '🚦', title: 'version41.troubles', content: 'version41.troublesText' },
      { icon: '✋', title: 'version41.optOut', content: 'version41.optOutText' },
      { icon: '🧹', title: 'version41.gone', content: 'version41.goneText' },
    ],
  },
  {
    version: '4.0.0',
    changes: [
      { icon: '📣', title: 'version4.campaigns', content: 'version4.campaignsText' },
      { icon: '📅', title: 'version4.booking', content: 'version4.bookingText' },
      { icon: '⭐', title: 'version4.ratings', content: 'version4.ratingsText' },
      { icon: '🔗', title: 'version4.flows', content: 'version4.flowsText' },
      { icon: '📚', title: 'version4.training', content: 'version4.trainingText' },
      { icon: '🔄', title: 'version4.updates', content: 'version4.updatesText' },
    ],
  },
  {
    version: '3.9.4',
    changes: [{ icon: '🎙️', title: 'updatesDialog.hearing', content: 'updatesDialog.hearingText' }],
  },
  {
    version: '3.9.0',
    changes: [
      { icon: '🤖', title: 'updatesDialog.gpt', content: 'updatesDialog.gptText' },
      { icon: '📚', title: 'updatesDialog.training', content: 'updatesDialog.trainingText' },
      { icon: '💳', title: 'updatesDialog.invoices', content: 'updatesDialog.invoicesText' },
      { icon: '📆', title: 'updatesDialog.booking', content: 'updatesDialog.bookingText' },
      { icon: '🔔', title: 'updatesDialog.reminders', content: 'updatesDialog.remindersText' },
    ],
  },
]
