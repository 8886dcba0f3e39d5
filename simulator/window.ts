import type {
  Answers,
  CallArguments,
  CallChannel,
  MessageArguments,
  MessageChannel,
  NoticeChannel,
  Notices,
} from '../shared/channels.ts'

/** The window without a screen: speaks to the application exactly as the page does. */
export interface WindowClient {
  send<C extends MessageChannel>(channel: C, ...args: MessageArguments<C>): void
  call<C extends CallChannel>(channel: C, ...args: CallArguments<C>): Promise<Answers[C]>
  /** The payload of the first notice of this kind that nobody has taken yet; waits for it. */
  hears<C extends NoticeChannel>(channel: C, fits?: (...payload: Notices[C]) => boolean): Promise<Notices[C]>
  close(): void
}
