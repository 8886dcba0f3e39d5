import brazil from './flags/brazil.svg'
import { ptBr, type TranslationTable } from './pt-br.ts'

interface Language {
  /** As the settings hold it. */
  code: string
  /** As the page names it to screen readers. */
  tag: string
  name: string
  flag: string
  load: () => Promise<TranslationTable>
}

/** What the window speaks; the first one also stands in for codes that it doesn't know, as old settings hold. */
export const languages: [Language, ...Language[]] = [
  { code: 'pt_br', tag: 'pt-BR', name: 'Brasil', flag: brazil, load: async () => ptBr },
]
