import { REGISTRATION_WORD } from '../../../shared/campaigns.ts'

const MOST_SHOWN = 10

export function sheetPreview(numbers: string[]): string {
  const shown = numbers.slice(0, MOST_SHOWN).join('\n')
  const more = numbers.length > MOST_SHOWN ? '...' : ''
  const hint = `Para usar estes contatos em uma campanha, digite *${REGISTRATION_WORD}* e comece o cadastro.`
  return `✅ Arquivo processado com sucesso! Contatos encontrados: ${numbers.length}\n\n${shown}${more}\n\n${hint}`
}
