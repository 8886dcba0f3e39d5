import { FeedScreen } from './FeedScreen.tsx'

/** What the store tells customers of their orders. */
export default function Orders() {
  return <FeedScreen feed="orders" />
}
