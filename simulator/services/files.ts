/** How files of each format begin. */
const signatures = {
  png: /^\x89PNG/,
  jpeg: /^\xff\xd8\xff/,
  gif: /^GIF8/,
  webp: /^RIFF.{4}WEBP/s,
  pdf: /^%PDF/,
  ogg: /^OggS/,
  wav: /^RIFF.{4}WAVE/s,
  flac: /^fLaC/,
  mp3: /^(ID3|\xff[\xe2\xe3\xf2\xf3\xfa\xfb])/,
  aac: /^\xff[\xf0\xf1\xf8\xf9]/,
  mp4: /^.{4}ftyp/s,
  webm: /^.E\xdf\xa3/s,
}

export type Format = keyof typeof signatures

/** Goes by the first bytes, as the services do. */
export const isOneOf = (formats: Format[], file: Buffer) =>
  formats.some(format => signatures[format].test(file.toString('latin1', 0, 16)))

/** The bytes of a Base64 data address, none for any other address. */
export const bytesOf = (address: string) => Buffer.from(/^data:[^,]+;base64,(.*)$/s.exec(address)?.[1] ?? '', 'base64')
