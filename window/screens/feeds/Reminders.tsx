import { FeedScreen } from './FeedScreen.tsx'

/** What the booking service reminds customers of. */
export default function Reminders() {
  return <FeedScreen feed="reminders" />
}
