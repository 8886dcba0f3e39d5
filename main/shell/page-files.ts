import { readFile } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { PAGE_RECORD, type PageRecord } from '../../shared/wire.ts'
import { applicationFolder } from '../config.ts'

const pageFolder = join(applicationFolder, 'dist', 'window')

let pageRecord: () => PageRecord | undefined = () => undefined

/** Says what comes with the page whenever it is loaded. */
export function bringWithPage(record: typeof pageRecord): void {
  pageRecord = record
}

/** The types of the files that the page is built of. */
const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
}

/** Answers with a file of the page. */
export async function sendFile(name: string, response: ServerResponse): Promise<void> {
  try {
    const path = normalize(`/${decodeURIComponent(name.replace(/\?.*/, '')) || 'index.html'}`)
    const content = await readFile(join(pageFolder, path))
    response.setHeader('Content-Type', contentTypes[extname(path)] ?? 'application/octet-stream')
    response.end(extname(path) === '.html' ? withRecord(String(content)) : content)
  } catch (error) {
    console.error('❌ Um arquivo da janela não pôde ser carregado:', error)
    response.writeHead(404).end()
  }
}

/** The record stands in an element that no browser runs, and nothing that an owner has written ends it early. */
function withRecord(page: string): string {
  const json = JSON.stringify(pageRecord() ?? null).replaceAll('<', '\\u003c')
  return page.replace('</head>', () => `<script type="application/json" id="${PAGE_RECORD}">${json}</script></head>`)
}
