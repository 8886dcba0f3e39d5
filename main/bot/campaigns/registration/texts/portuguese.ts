import { REGISTRATION_WORD } from '../../../../../shared/campaigns.ts'

const numbersLookLikeThis = '5511999999999\n5521988888888'
const askForStart =
  'Agora envie a data e a hora em que o envio deve começar, no formato *DD/MM/AAAA HH:MM*, por exemplo 25/12/2029 14:30:'
const askForText = 'Digite o texto da mensagem que será enviada na campanha:'

/** The conversation from top to bottom. */
export const portuguese = {
  password: '📣 *Cadastro de campanha*\n\nDigite a senha de disparos:',
  wrongPassword: `❌ Senha incorreta. Para tentar de novo, digite *${REGISTRATION_WORD}*.`,

  hasFile: 'Esta campanha terá um arquivo?\nDigite *sim* ou *não*.',
  yesOrNo: 'Resposta inválida. Digite apenas *sim* ou *não*:',
  file: 'Envie o arquivo da campanha: uma imagem (.png, .jpg), um vídeo, um áudio ou um documento (PDF, .docx, .txt), de até 16 MB. Para desistir, digite *cancelar*.',
  fileAgain:
    '❌ Nenhum arquivo válido foi recebido. Envie um documento (PDF, .docx, .txt), uma imagem, um vídeo ou um áudio, de até 16 MB, ou digite *cancelar*:',
  fileReceived: (name: string) => `✅ Arquivo "${name}" recebido e salvo!\n\n${askForText}`,

  text: askForText,
  textOption:
    'Como o texto deve ser enviado?\n\n*1* - Enviar a mensagem exatamente como foi escrita\n*2* - Criar uma nova versão da mensagem para cada contato (recomendado)\n\nResponda com 1 ou 2.',
  oneOrTwo: 'Opção inválida. Digite *1* ou *2*:',

  contacts: `Envie a lista de contatos, um número por linha, com código do país e DDD:\n\n${numbersLookLikeThis}\n\nSe preferir, envie uma planilha do Excel com uma coluna de telefones. Para desistir, digite *cancelar*.`,
  noContacts: `❌ Nenhum contato válido foi encontrado. Envie os números neste formato, um por linha:\n\n${numbersLookLikeThis}\n\nou uma planilha do Excel com os contatos. Para desistir, digite *cancelar*.`,
  checking: (count: number) => `🔎 Verificando no WhatsApp: ${count} ${count === 1 ? 'número' : 'números'}...`,
  noAccounts: 'Nenhum dos números tem WhatsApp. Confira-os e envie a lista de novo, ou digite *cancelar*:',
  contactsFound: (received: number, found: number) =>
    `✅ Contatos processados com sucesso!\n\n📊 Números recebidos: ${received}\n✅ Com WhatsApp: ${found}\n\n${askForStart}`,

  startFaults: {
    format: '❌ Formato de data inválido. Use, por exemplo: 25/12/2029 14:30',
    day: '❌ Dia inválido. Use um dia de 1 a 31.',
    month: '❌ Mês inválido. Use um mês de 01 a 12.',
    year: '❌ Ano inválido. Use um ano de 2024 a 2030.',
    hour: '❌ Hora inválida. Use uma hora de 00 a 23.',
    minute: '❌ Minutos inválidos. Use minutos de 00 a 59.',
    calendar: '❌ Data inválida. Confira se esse dia existe no mês.',
    past: '❌ A data e a hora devem estar no futuro. Envie um momento posterior a agora.',
  },

  pace: '✅ Data e hora aceitas!\n\nComo deve ser o ritmo do envio?\n\n*1* - Definir os intervalos manualmente\n*2* - Usar o modelo conservador (recomendado)\n\nO modelo conservador espera um tempo variável entre as mensagens e faz pausas mais longas, para proteger o seu número.',
  interval: 'Digite o intervalo entre as mensagens, em segundos:',
  intervalAgain: 'Intervalo inválido. Digite um número válido:',
  pause: 'Depois de quantas mensagens o sistema deve fazer uma pausa?',
  pauseAgain: 'Número inválido. Digite um número válido:',
  careful: {
    begin: (least: number, most: number) =>
      `🛡️ Modo conservador ativado! Configurações:\n\n• Intervalo variável entre as mensagens: ${least} a ${most} segundos\n\n*Pausas:*`,
    pause: (place: number, messages: number, [least, most]: [number, number]) =>
      `• Pausa ${place}: após ${messages} mensagens, ${least === most ? least : `${least} a ${most}`} minutos`,
    end: '\n🔄 *A sequência se repete até o fim do envio.*',
  },

  summary: {
    title: 'Resumo da campanha',
    file: 'Arquivo',
    noFile: 'Sem arquivo',
    text: 'Texto',
    option: 'Opção',
    varied: 'Variação por IA',
    asWritten: 'Texto fixo',
    contacts: (count: number) => `Lista: ${count} contatos`,
    start: 'Início',
    interval: (seconds: string) => `Intervalo: ${seconds} segundos`,
    pause: (messages: number) => `Pausa após: ${messages} mensagens`,
    confirm: 'Digite *1* para confirmar a campanha ou *2* para cancelar e cadastrar de novo, se algo não está certo.',
  },
  confirmAgain: 'Resposta inválida. Digite *1* para confirmar ou *2* para cancelar.',
  risks: [
    '⚠️ *Atenção!*\n',
    'Campanhas no WhatsApp estão sujeitas às regras da plataforma, e o envio em massa traz riscos para o seu número. O sistema tem proteções contra eles:',
    '• variação das mensagens por IA',
    '• pausas entre os envios',
    '• intervalos variáveis',
    '• verificação dos números antes do envio\n',
    'Esses cuidados reduzem o risco, mas não o eliminam por completo.\n',
    'Ao continuar, *a responsabilidade por prosseguir e pelos envios realizados é inteiramente do usuário.*\n',
    'Deseja prosseguir com o envio? Responda apenas *SIM* ou *NÃO*',
  ].join('\n'),

  saved: '✅ Campanha cadastrada com sucesso!',
  savedButOff:
    '✅ Campanha cadastrada com sucesso!\n\n⚠️ Ela só começa depois que você ligar "Disparo Inteligente" na tela inicial do Pexaro.',
  notSaved: '❌ Ocorreu um erro ao salvar a campanha. Tente cadastrá-la de novo.',
  cancelled: 'O cadastro da campanha foi cancelado.',
  tryAgain: '❌ Ocorreu um erro. Envie a sua última resposta de novo:',
}

export type Texts = typeof portuguese
