import { getContentType, type proto, type WAMessageContent } from 'baileys'

/** What a phone tells its owner instead of a message that it cannot show, or beside one. */
export const warnings = {
  waiting: 'Aguardando mensagem. Essa ação pode levar alguns instantes.',
  unplayable: 'Este áudio não está mais disponível.',
  staying: 'Esta mensagem não vai desaparecer da conversa: ela veio de uma versão antiga do WhatsApp.',
}

/** What is wrong with a message in the eyes of a phone whose messages disappear after so many seconds. */
export function warningOf(content: WAMessageContent, file: Buffer | undefined, timer = 0): string | undefined {
  if (content.audioMessage && !isPlayable(content.audioMessage, file!)) return warnings.unplayable
  return expirationOf(content) === timer ? undefined : warnings.staying
}

function expirationOf(content: WAMessageContent): number {
  const kind = getContentType(content)
  const part = (kind && content[kind]) as { contextInfo?: proto.IContextInfo } | undefined
  return part?.contextInfo?.expiration ?? 0
}

const beginnings: Record<string, RegExp> = {
  'audio/aac': /^\xff[\xf0-\xf9]/,
  'audio/mp4': /^.{4}ftyp/s,
  'audio/mpeg': /^(ID3|\xff[\xe2-\xfb])/,
  'audio/ogg': /^OggS/,
}

/** Phones believe the label. A voice note has to be Opus with one channel and 16 kHz, and iPhones want its waveform. */
function isPlayable({ mimetype, ptt, waveform }: proto.Message.IAudioMessage, file: Buffer): boolean {
  const label = mimetype!.replace(/;.*/, '')
  if (!beginnings[label]?.test(file.toString('latin1', 0, 16))) return false
  const head = file.subarray(file.indexOf('OpusHead'))
  return !ptt || (head[9] === 1 && head.readUInt32LE(12) === 16_000 && waveform?.length === 64)
}
