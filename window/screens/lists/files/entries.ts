import type { FileList } from '../../../../shared/settings.ts'

/** A file, what the customer asks for to get it, and the message that goes with it. */
export interface FileEntry {
  file: string
  prompt: string
  message: string
}

/** A file list keeps its entries in three arrays, which are read and written side by side here. */
export const entriesOf = ({ arquivos = [], prompts = [], mensagens = [] }: Partial<FileList>): FileEntry[] =>
  arquivos.map((file, index) => ({ file, prompt: prompts[index] ?? '', message: mensagens[index] ?? '' }))

export const withEntries = (list: FileList, entries: FileEntry[]): FileList => ({
  ...list,
  arquivos: entries.map(({ file }) => file),
  prompts: entries.map(({ prompt }) => prompt),
  mensagens: entries.map(({ message }) => message),
})

/** The entries but for one like this. */
export function without(entries: FileEntry[], { file, prompt, message }: FileEntry): FileEntry[] {
  const place = entries.findIndex(one => one.file === file && one.prompt === prompt && one.message === message)
  return entries.filter((_, index) => index !== place)
}
