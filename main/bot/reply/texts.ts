import { REGISTRATION_WORD } from '../../../shared/campaigns.ts'
import { byLanguage } from '../util/index.ts'

const sheetTexts = byLanguage({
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
})

const MOST_SHOWN = 10

/** The answer to a list of contacts. */
export function sheetPreview(instanceId: string, numbers: string[]): string {
  const { found, hint } = sheetTexts(instanceId)
  const shown = numbers.slice(0, MOST_SHOWN).join('\n')
  const more = numbers.length > MOST_SHOWN ? '...' : ''
  return `${found} ${numbers.length}\n\n${shown}${more}\n\n${hint}`
}

/** All that stands around a customer's words is Portuguese: to a short "ok" a model would answer in it. */
export const answerLanguage = byLanguage({
  pt: '',
  en: '[Responda em inglês, ou no idioma em que o cliente escreve.]',
  es: '[Responda em espanhol, ou no idioma em que o cliente escreve.]',
})
