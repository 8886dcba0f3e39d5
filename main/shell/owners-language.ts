import { FIRST_INSTANCE } from '../../shared/instances.ts'
import { shopLanguage } from '../../shared/languages.ts'
import { retold, type Told } from '../../shared/told.ts'
import { getSettingsFilePath, readJson } from '../storage/index.ts'

/** Read from the disk: a process that finds another one running loads no settings. */
function languageOfWindow(): string {
  try {
    return (readJson(getSettingsFilePath(FIRST_INSTANCE)) as { LANG: string }).LANG
  } catch {
    return ''
  }
}

async function translations(): Promise<Told | undefined> {
  const language = languageOfWindow()
  if (language === 'pt_pt') return (await import('../../shared/told/european.ts')).european
  if (shopLanguage(language) === 'en') return (await import('../../shared/told/english.ts')).english
  if (shopLanguage(language) === 'es') return (await import('../../shared/told/spanish.ts')).spanish
}

/** Translates what stands in `told` for the system's dialogs and notices; the window translates what it shows. */
export async function ownersLanguage(): Promise<(text: string) => string> {
  const table = await translations()
  if (!table) return text => text
  return text =>
    retold(text, (name, values) => table[name].replace(/{{(\w+)}}/, (_placeholder, value) => values[value]!))
}
