/** Ten minutes of speech take 40 MB in Base64, and no answer is longer. */
export const MOST_ANSWER_BYTES = 64 * 2 ** 20

/** A file from outside that is larger than it may be. */
export class FileTooLarge extends Error {
  constructor() {
    super('O arquivo recebido é grande demais')
  }
}

/** Reads the answer of a service up to a limit, since nobody knows what it sends. */
export async function readWhole(
  answer: AsyncIterable<Uint8Array>,
  mostBytes = MOST_ANSWER_BYTES,
): Promise<Buffer<ArrayBuffer>> {
  const chunks: Uint8Array[] = []
  let size = 0
  for await (const chunk of answer) {
    size += chunk.length
    if (size > mostBytes) throw new Error('A resposta do serviço é grande demais')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}
