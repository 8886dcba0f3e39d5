import type { TextKey } from '../../i18n/index.ts'

/** The key of a text, or one that is the same in every language. */
type Text = TextKey | (string & {})

interface Release {
  version: string
  changes: { icon: string; title: Text; content: Text }[]
}

/** What past releases brought, newest first. */
export const releases: Release[] = [
  {
    version: '4.0.0',
    changes: [
      { icon: '📣', title: 'version4.campaigns', content: 'version4.campaignsText' },
      { icon: '📅', title: 'version4.booking', content: 'version4.bookingText' },
      { icon: '⭐', title: 'version4.ratings', content: 'version4.ratingsText' },
      { icon: '🔗', title: 'version4.flows', content: 'version4.flowsText' },
      { icon: '📚', title: 'version4.training', content: 'version4.trainingText' },
      { icon: '🔄', title: 'version4.updates', content: 'version4.updatesText' },
    ],
  },
  {
    version: '3.9.4',
    changes: [
      {
        icon: '🎙️',
        title: 'Áudios e contexto',
        content:
          'O assistente entende melhor os áudios dos clientes e se lembra do que já foi dito na conversa, mesmo quando o assunto muda no meio do caminho.',
      },
    ],
  },
  {
    version: '3.9.0',
    changes: [
      {
        icon: '🤖',
        title: 'Integração com o GPT',
        content: 'Escolha o GPT para atender seus clientes: basta informar a chave da OpenAI e escrever as instruções.',
      },
      {
        icon: '📚',
        title: 'Treinamento com arquivos',
        content:
          'Envie documentos, planilhas ou áudios, e o assistente passa a responder com o que está escrito neles.',
      },
      {
        icon: '💳',
        title: 'Integração com o Asaas',
        content: 'Quem pede a segunda via de um pagamento recebe o link na própria conversa, sem esperar por você.',
      },
      {
        icon: '📆',
        title: 'Agendamento pelo Quendra',
        content: 'Além do Google Calendar, os horários agora também podem ser marcados na sua agenda do Quendra.',
      },
      {
        icon: '🔔',
        title: 'Avisos do Quendra pelo WhatsApp',
        content: 'Os lembretes dos seus agendamentos chegam aos clientes pelo WhatsApp da loja.',
      },
    ],
  },
]
