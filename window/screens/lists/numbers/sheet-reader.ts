// Runs in a thread of its own: gets a workbook's bytes and answers with its first cells.
import { firstCells } from './sheet.ts'

addEventListener('message', ({ data }: MessageEvent<ArrayBuffer>) => postMessage(firstCells(data)))
