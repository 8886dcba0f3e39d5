// Runs in a thread of its own: gets a workbook's bytes and answers with its cells.
import { filledCells } from './sheet.ts'

addEventListener('message', ({ data }: MessageEvent<ArrayBuffer>) => postMessage(filledCells(data)))
