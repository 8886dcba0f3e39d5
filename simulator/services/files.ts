const signatures = {
  picture: /^(\x89PNG|\xff\xd8\xff|GIF8|RIFF.{4}WEBP)/s,
  document: /^%PDF/,
  audio: /^(OggS|RIFF.{4}WAVE|fLaC|ID3|\xff[\xe2-\xff]|.{4}ftyp|.E\xdf\xa3)/s,
  video: /^(.{4}ftyp|.E\xdf\xa3)/s,
}

export type FileKind = keyof typeof signatures

/** Goes by the first bytes, as the services do, whatever the request says about the file. */
export const isReadable = (kind: FileKind, file: Buffer) => signatures[kind].test(file.toString('latin1', 0, 16))

/** The bytes of a Base64 data address, none for any other address. */
export const bytesOf = (address: string) => Buffer.from(/^data:[^,]+;base64,(.*)$/s.exec(address)?.[1] ?? '', 'base64')
