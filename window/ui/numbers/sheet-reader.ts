// Runs in a thread of its own: gets a workbook's bytes and answers with its rows.
import { rowsIn } from './sheet.ts'

addEventListener('message', ({ data }: MessageEvent<ArrayBuffer>) => postMessage(rowsIn(data)))
