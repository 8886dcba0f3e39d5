import { REGISTRATION_WORD } from '../../../shared/campaigns.ts'
import { spokenLanguage } from '../llm/index.ts'

const texts = {
  pt: {
    found: '✅ Arquivo processado com sucesso! Contatos encontrados:',
    hint: `Para usar estes contatos em uma campanha, digite *${REGISTRATION_WORD}* e comece o cadastro.`,
  },
  en: {
    found: '✅ The file has been read! Contacts found:',
    hint: `To use these contacts in a campaign, type *${REGISTRATION_WORD}* and begin to register it.`,
  },
  es: {
    found: '✅ ¡Archivo procesado con éxito! Contactos encontrados:',
    hint: `Para usar estos contactos en una campaña, escribe *${REGISTRATION_WORD}* y comienza el registro.`,
  },
}

const MOST_SHOWN = 10

/** What one of the shop's people reads who sends a list of contacts. */
export function sheetPreview(instanceId: string, numbers: string[]): string {
  const { found, hint } = texts[spokenLanguage(instanceId)]
  const shown = numbers.slice(0, MOST_SHOWN).join('\n')
  const more = numbers.length > MOST_SHOWN ? '...' : ''
  return `${found} ${numbers.length}\n\n${shown}${more}\n\n${hint}`
}
