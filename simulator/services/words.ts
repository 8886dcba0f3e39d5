/** What a recording says or a picture shows, that this world made; also after FFmpeg. The phones' page reads it too. */
export function wordsOf(file: Uint8Array): string | undefined {
  const title = /\{"says":("(?:[^"\\]|\\.)*")\}/.exec(new TextDecoder().decode(file))
  return title ? JSON.parse(title[1]!) : undefined
}
