import { importedNumber } from '../../../../shared/phone-numbers.ts'

export const endings = ['.txt', '.xls', '.xlsx']

/** The numbers in a text or a spreadsheet of the owner's; fails with what to tell him. */
export async function readNumbers(file: File): Promise<string[]> {
  const ending = endings.find(each => file.name.toLowerCase().endsWith(each))
  if (!ending) throw new Error('Use TXT, XLS ou XLSX.')
  const isText = ending === '.txt'
  const values = await (isText ? linesOf(file) : cellsOf(file)).catch(() => {
    throw new Error(`Erro ao ler arquivo ${isText ? 'TXT' : 'Excel'}`)
  })
  return values.map(importedNumber).filter(number => number !== undefined)
}

const linesOf = async (file: File): Promise<string[]> => (await file.text()).split('\n')

/** In a thread of its own: a large spreadsheet takes seconds. */
async function cellsOf(file: File): Promise<string[]> {
  const bytes = await file.arrayBuffer()
  const reader = new Worker(new URL('./sheet-reader.ts', import.meta.url), { type: 'module' })
  try {
    return await new Promise((resolve, reject) => {
      reader.onmessage = ({ data }) => resolve(data)
      reader.onerror = reject
      reader.postMessage(bytes, [bytes])
    })
  } finally {
    reader.terminate()
  }
}
