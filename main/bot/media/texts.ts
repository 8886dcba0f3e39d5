import { REGISTRATION_WORD } from '../../../shared/campaigns.ts'

// What stands for a message in the chat's turn. The customer may read it, and so may the model.
export const videosOnlyWithGemini = '[Vídeo recebido: no momento, vídeos só são suportados com o Gemini]'

export const fileNote = (caption: string, text?: string) =>
  ['[O cliente enviou um arquivo]', caption, text && `[O arquivo diz]\n${text}`].filter(Boolean).join('\n')

export const onlyOnPhone =
  'Por aqui não consigo abrir mensagens de visualização única. Você pode enviar essa de novo, da forma comum?'
export const otherDocument =
  'Por aqui não consigo abrir esse tipo de arquivo. Você pode enviar em PDF ou escrever o que precisa?'
export const sheetFailed =
  'Ocorreu um erro ao processar o arquivo Excel. Verifique se ele está no formato correto e envie de novo.'
export const noContacts =
  'Não encontrei contatos válidos na planilha. Verifique se a primeira aba tem uma coluna de telefones.'

const MOST_SHOWN = 10

export function sheetPreview(numbers: string[]): string {
  const shown = numbers.slice(0, MOST_SHOWN).join('\n')
  const more = numbers.length > MOST_SHOWN ? '...' : ''
  const hint = `Para usar estes contatos em uma campanha, digite *${REGISTRATION_WORD}* e comece o cadastro.`
  return `✅ Arquivo processado com sucesso! Contatos encontrados: ${numbers.length}\n\n${shown}${more}\n\n${hint}`
}
