import brazil from './flags/brazil.svg'
import portugal from './flags/portugal.svg'
import spain from './flags/spain.svg'
import unitedStates from './flags/united-states.svg'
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
  {
    code: 'pt_pt',
    tag: 'pt-PT',
    name: 'Portugal',
    flag: portugal,
    load: async () => (await import('./pt-pt.ts')).ptPt,
  },
  { code: 'en', tag: 'en', name: 'English', flag: unitedStates, load: async () => (await import('./en.ts')).en },
  { code: 'es', tag: 'es', name: 'Español', flag: spain, load: async () => (await import('./es.ts')).es },
]
