import { extractMessageContent, getContentType, type proto, type WAMessageContent } from 'baileys'

/** What a phone tells its owner is wrong with a message, if anything is. */
export function warningOf(content: WAMessageContent, file: Buffer | undefined, timer: number | undefined) {
  const inner = extractMessageContent(content) ?? {}
  const kind = getContentType(inner)
  const part = kind && inner[kind]
  const { expiration = 0 } =
    (typeof part === 'object' && (part as { contextInfo?: proto.IContextInfo }).contextInfo) || {}
  if (inner.audioMessage && !isPlayable(inner.audioMessage, file!)) return 'This audio is not available'
  if ((timer ?? 0) !== expiration) return 'This message will not disappear: it was sent with an old version of WhatsApp'
  return undefined
}

const beginnings: Record<string, RegExp> = {
  'audio/ogg': /^OggS/,
  'audio/mpeg': /^(ID3|\xff[\xe2-\xff])/,
  'audio/mp4': /^.{4}ftyp/s,
  'audio/aac': /^\xff[\xf0-\xf9]/,
}

/** Phones go by the label; a voice note has to be Opus with one channel and 16 kHz, and iPhones want its waveform. */
function isPlayable({ mimetype, ptt, waveform }: proto.Message.IAudioMessage, file: Buffer): boolean {
  const beginning = file.toString('latin1', 0, 64)
  if (!beginnings[mimetype!.replace(/;.*/, '')]?.test(beginning)) return false
  const head = file.subarray(file.indexOf('OpusHead'))
  return !ptt || (head[9] === 1 && head.readUInt32LE(12) === 16_000 && waveform?.length === 64)
}
