/** The words of a recording that this world made, also after FFmpeg has converted it. The phones' page reads them too. */
export function wordsOf(recording: Uint8Array): string | undefined {
  const title = /\{"says":("(?:[^"\\]|\\.)*")\}/.exec(new TextDecoder().decode(recording))
  return title ? JSON.parse(title[1]!) : undefined
}
