import * as v from 'valibot'
import { type AssistantAnswers, type AssistantNotices, assistantCalls } from './assistant.ts'
import { billingMessages } from './billing.ts'
import { type BookingAnswers, bookingCalls, bookingMessages } from './booking.ts'
import { type CampaignAnswers, type CampaignNotices, campaignCalls, campaignMessages } from './campaigns.ts'
import type { DialogRequest, Place } from './dialogs.ts'
import { type FeedAnswers, feedCalls, feedMessages } from './feeds.ts'
import { type FileAnswers, type FileNotices, fileCalls, fileMessages } from './files.ts'
import { type FollowUpAnswers, type FollowUpNotices, followUpCalls, followUpMessages } from './followups.ts'
import { type RatingNotices, ratingMessages } from './ratings.ts'
import { type SendingAnswers, sendingCalls } from './sending.ts'
import type { InstanceSettings } from './settings.ts'
import { type TrainingAnswers, type TrainingNotices, trainingCalls } from './training.ts'
import { type UpdateNotices, updateMessages } from './updates.ts'
import type { CloseReason } from './whatsapp.ts'

/** The channels of the application's core traffic; the page and the main process both use these names. */
export const channels = {
  OPEN_SUPORTE: 'open-suporte',
  LOAD_FOLLOWUP_REPLY: 'load_followup_reply',
  LOAD_FOLLOWUP: 'load_followup',
  OPEN_URL_GOOGLE: 'open-url-google',
  DISCONNECT_WHATSAPP: 'disconnect-whats',
  GET_ARQUIVOS: 'GET_ARQUIVOS',
  STATUS_UPDATE: 'STATUS_UPDATE',
  NEW_MESSAGE: 'NEW_MESSAGE',
  START_WHATS: 'start_whats',
  LOGOUT: 'logout',
  TOAST: 'toast',
  SAVE_SETTINGS: 'save_settings',
  LOAD_SETTINGS: 'load_settings',
  LOAD_SETTINGS_REPLY: 'load_settings_reply',
  SAVE_SETTINGS_REPLY: 'save_settings_reply',
  LOG: 'log',
  SET_INSTANCE_ID: 'set_instance_id',
  GET_INSTANCE_LIST: 'get_instance_list',
  GET_INSTANCE_LIST_REPLY: 'get_instance_list_reply',
  DELETE_INSTANCE: 'DELETE_INSTANCE',
  DELETE_INSTANCE_REPLY: 'DELETE_INSTANCE_REPLY',
  RENAME_INSTANCE: 'rename_instance',
  RENAME_INSTANCE_REPLY: 'rename_instance_reply',
  COPY_SETTINGS: 'copy_settings',
  COPY_SETTINGS_REPLY: 'copy_settings_reply',
  DISCONNECTED_ALL: 'disconnected_all',
  RESET_CHATS: 'reset_chats',
  LOAD_CAMPANHAS: 'LOAD_CAMPANHAS',
  LOAD_CAMPANHAS_REPLY: 'LOAD_CAMPANHAS_reply',
  ADD_CAMPANHA: 'ADD_CAMPANHA',
  ADD_CAMPANHA_REPLY: 'ADD_CAMPANHA_reply',
  UPDATE_CAMPANHA: 'UPDATE_CAMPANHA',
  UPDATE_CAMPANHA_REPLY: 'UPDATE_CAMPANHA_reply',
  DELETE_CAMPANHA: 'DELETE_CAMPANHA',
  DELETE_CAMPANHA_REPLY: 'DELETE_CAMPANHA_reply',
  GET_CAMPANHA_BY_ID: 'GET_CAMPANHA_BY_ID',
  GET_CAMPANHA_BY_ID_REPLY: 'GET_CAMPANHA_BY_ID_reply',
  BACKUP_INSTANCE: 'backup_instance',
  BACKUP_INSTANCE_REPLY: 'backup_instance_reply',
  RESTORE_INSTANCE: 'restore_instance',
  RESTORE_INSTANCE_REPLY: 'restore_instance_reply',
} as const

const instanceId = v.string()
const settings = v.custom<InstanceSettings>(value => typeof value === 'object' && !Array.isArray(value))
/** The page's one-way messages, each with its arguments. */
export const messages = {
  ...billingMessages,
  ...bookingMessages,
  ...campaignMessages,
  ...feedMessages,
  ...fileMessages,
  ...followUpMessages,
  ...ratingMessages,
  ...updateMessages,
  [channels.START_WHATS]: v.tuple([instanceId]),
  [channels.DISCONNECT_WHATSAPP]: v.tuple([instanceId]),
  [channels.SET_INSTANCE_ID]: v.tuple([instanceId]),
  [channels.GET_INSTANCE_LIST]: v.tuple([]),
  [channels.RENAME_INSTANCE]: v.tuple([v.object({ oldInstanceName: instanceId, newInstanceName: instanceId })]),
  [channels.DELETE_INSTANCE]: v.tuple([instanceId]),
  [channels.COPY_SETTINGS]: v.tuple([instanceId]),
  // What is no record or no id arrives as null, so that every save gets its reply.
  [channels.SAVE_SETTINGS]: v.tuple([
    v.object({
      newSettings: v.fallback(v.nullable(settings), null),
      instanceId: v.fallback(v.nullable(instanceId), null),
    }),
  ]),
  [channels.LOAD_SETTINGS]: v.tuple([instanceId]),
  [channels.LOGOUT]: v.tuple([]),
  'close-app': v.tuple([]),
  [channels.OPEN_SUPORTE]: v.tuple([]),
  /** Opens a page of the web in the person's own browser. */
  'open-link': v.tuple([v.string()]),
  'copy-logs': v.tuple([v.string()]),
  /** The owner need not hear of the latest crash again. */
  'crash-read': v.tuple([]),
  'dialog-answer': v.tuple([v.number(), v.nullable(v.union([v.number(), v.string()]))]),
}

/** The page's calls, each with its arguments; `Answers` says what comes back. */
export const calls = {
  ...assistantCalls,
  ...bookingCalls,
  ...campaignCalls,
  ...feedCalls,
  ...fileCalls,
  ...followUpCalls,
  ...sendingCalls,
  ...trainingCalls,
  [channels.DISCONNECTED_ALL]: v.tuple([]),
  [channels.RESET_CHATS]: v.tuple([instanceId]),
  [channels.BACKUP_INSTANCE]: v.tuple([instanceId]),
  [channels.RESTORE_INSTANCE]: v.tuple([v.object({ targetInstanceId: instanceId, createNew: v.boolean() })]),
  'get-logs': v.tuple([]),
  'get-crash': v.tuple([]),
  /** A dialog's number, a folder, and a name or path as seen from there. */
  'look-at-path': v.tuple([v.number(), v.string(), v.string()]),
}

export interface Answers
  extends AssistantAnswers,
    BookingAnswers,
    CampaignAnswers,
    FeedAnswers,
    FileAnswers,
    FollowUpAnswers,
    SendingAnswers,
    TrainingAnswers {
  [channels.DISCONNECTED_ALL]: true
  [channels.RESET_CHATS]: true
  [channels.BACKUP_INSTANCE]: { success: boolean; filePath?: string; error?: string }
  [channels.RESTORE_INSTANCE]: { success: boolean; instanceId?: string; metadata?: BackupMetadata; error?: string }
  'get-logs': string[]
  /** When the application was ended by a crash, in milliseconds since 1970. */
  'get-crash': number | null
  'look-at-path': Place
}

/** What the main process sends to the page: replies to its messages, and news of its own. */
export interface Notices
  extends AssistantNotices,
    CampaignNotices,
    FileNotices,
    FollowUpNotices,
    RatingNotices,
    TrainingNotices,
    UpdateNotices {
  [channels.START_WHATS]: [{ qrCodeBase64: string; instanceId: string }]
  [channels.STATUS_UPDATE]: [ConnectionNews]
  'disconnect-whats-reply': [{ success: boolean; message: string }]
  [channels.LOAD_SETTINGS_REPLY]: [record: InstanceSettings | null, instanceId: string]
  [channels.SAVE_SETTINGS_REPLY]: [{ success: boolean }]
  [channels.GET_INSTANCE_LIST_REPLY]: [instanceIds: string[]]
  [channels.RENAME_INSTANCE_REPLY]: [
    { success: boolean; oldInstanceName?: string; newInstanceName?: string; error?: string },
  ]
  [channels.DELETE_INSTANCE_REPLY]: [{ success: boolean; instanceId?: string; error?: string }]
  [channels.COPY_SETTINGS_REPLY]: [record: InstanceSettings | null, sourceId: string]
  /** How much of a running backup or restore is done, from 0 to 1. */
  'backup-progress': [share: number]
  'show-dialog': [DialogRequest]
  'close-dialog': [id: number]
}

/** What a backup says of itself. */
export interface BackupMetadata {
  version: string
  instanceId: string
  /** The time of the backup as text. */
  backupDate: string
  platform: string
}

export type ConnectionStatus = 'connecting' | 'open' | 'close'

/** How an account's connection stands, and what its owner has to know of it. */
export interface ConnectionNews {
  instanceId: string
  status: ConnectionStatus
  /** The number of the account's phone, while it is open. */
  phone?: string
  /** Why it closed last; while it is open, whether WhatsApp keeps the account from writing to new customers. */
  reason?: CloseReason | 'limited'
  /** When that ends by itself, in milliseconds since 1970. */
  until?: number
  /** The numbers of the customers whose latest answer WhatsApp refused; empty where it does not tell the number. */
  refused: string[]
  /** The addresses of flows whose systems did not take what they were sent last. */
  unreached: readonly string[]
  /** The accounts in whose calendar nobody can book. */
  closedCalendars: readonly string[]
  /** How the keys end that the billing service refuses. */
  refusedKeys: readonly string[]
  /** The numbers that have typed wrong passwords for campaigns in the last day; empty where WhatsApp does not tell it. */
  guessers: readonly string[]
}

export type MessageChannel = keyof typeof messages
export type MessageArguments<C extends MessageChannel> = v.InferOutput<(typeof messages)[C]>
export type CallChannel = keyof typeof calls
export type CallArguments<C extends CallChannel> = v.InferOutput<(typeof calls)[C]>
export type NoticeChannel = keyof Notices
