import { recordingToWav } from './ffmpeg.ts'

/** The first bytes of files that people send to each other. */
const beginnings = {
  ogg: /^OggS/,
  mp3: /^(ID3|\xff[\xe2\xe3\xf2\xf3\xfa\xfb])/,
  heic: /^.{4}ftyp(hei|hev|mif)/s,
  m4a: /^.{4}ftyp/s,
  wav: /^RIFF.{4}WAVE/s,
  aac: /^\xff[\xf0\xf1\xf8\xf9]/,
  flac: /^fLaC/,
  webm: /^.E\xdf\xa3/s,
  jpeg: /^\xff\xd8\xff/,
  png: /^\x89PNG/,
  webp: /^RIFF.{4}WEBP/s,
  gif: /^GIF8/,
  pdf: /^%PDF/,
  zip: /^PK/,
  // Office wrote these until 2007.
  cfb: /^\xd0\xcf/,
}

export type Format = keyof typeof beginnings

export function formatOf(file: Buffer): Format | undefined {
  const beginning = file.toString('latin1', 0, 12)
  return (Object.keys(beginnings) as Format[]).find(format => beginnings[format].test(beginning))
}

/** A picture as an address that holds it whole. */
export const pictureAddress = (picture: Buffer): string =>
  `data:${pictureType(picture)};base64,${picture.toString('base64')}`

export const pictureType = (picture: Buffer): string => `image/${formatOf(picture) ?? 'jpeg'}`

/**
 * A recording under the name and type that its first bytes say: services read its format from there. What is of none
 * that the service knows is converted.
 */
export async function recordingFile(recording: Buffer, known: Format[]): Promise<File> {
  const format = formatOf(recording)
  if (!format) throw new Error('O arquivo não é um áudio conhecido')
  const sound = known.includes(format) ? recording : await recordingToWav(recording)
  const soundFormat = formatOf(sound)
  return new File([sound], `audio.${soundFormat}`, { type: `audio/${soundFormat}` })
}
