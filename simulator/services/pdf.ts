import { deflateSync, inflateSync } from 'node:zlib'

/** A PDF of one page, which holds these drawing commands. */
export function pdfOf(commands: string): Buffer {
  const content = deflateSync(Buffer.from(commands, 'latin1'))
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 600 800] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${content.length} /Filter /FlateDecode >>\nstream\n${content.toString('latin1')}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
  ]
  const body = objects.map((object, index) => `${index + 1} 0 obj\n${object}\nendobj\n`).join('')
  return Buffer.from(`%PDF-1.4\n${body}trailer << /Size 6 /Root 1 0 R >>\n%%EOF`, 'latin1')
}

/** The words that such a PDF shows. */
export function wordsInPdf(pdf: Buffer): string | undefined {
  const [, content] = /FlateDecode >>\nstream\n([\s\S]*?)\nendstream/.exec(pdf.toString('latin1')) ?? []
  const commands = content ? inflateSync(Buffer.from(content, 'latin1')).toString('latin1') : ''
  return [...commands.matchAll(/\(([^)]*)\) Tj/g)].map(([, words]) => words).join(' ') || undefined
}

/** A PDF that shows these words. */
export const pdfSaying = (words: string): Buffer => pdfOf(`BT /F1 12 Tf 50 750 Td (${words}) Tj ET`)
