import type { CampaignRecord } from './campaigns.ts'

/** One instance's configuration, as its settings file holds it. */
export interface InstanceSettings
  extends EngineSettings,
    ReplySettings,
    VoiceSettings,
    ListSettings,
    BookingSettings,
    FollowUpSettings,
    NoticeSettings,
    BillingSettings,
    CampaignSettings,
    RatingSettings,
    Partial<AddedSettings> {
  /** Nothing sets it any more; records of earlier versions may hold it. */
  OPENAI_ASSISTANT?: string
}

export type AiEngine = 'GPT' | 'GEMINI' | 'GROK' | 'Ondrix'
export type OnOff = 'habilitada' | 'desabilitada'
/** A number as the defaults and text fields write it, or as the window stores it after an edit. */
export type NumericValue = string | number

export interface EngineSettings {
  AI_SELECTED: AiEngine
  OPENAI_KEY: string
  OPENAI_ASSISTANT_INSTRUCTIONS: string
  OPENAI_TEMPERATURE: number
  /** How many earlier messages of a chat stay in the context. */
  OPENAI_HISTORY_CACHE: number
  OPENAI_AI_MODEL: string
  GEMINI_KEY: string
  GEMINI_PROMPT: string
  GEMINI_MODEL: string
  GROK_API_KEY: string
  GROK_PROMPT: string
  GROK_TOKENS: NumericValue
  GROK_MODEL: string
  /** The engine whose instructions receive what is learnt from uploaded files. */
  IA_SELECIONADA_TREINAR_IA: AiEngine
}

export interface ReplySettings {
  SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA: NumericValue
  TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS: NumericValue
  /** How long the assistant stays silent in a chat that the owner has taken over; may be a fraction. */
  HORAS_PARA_REATIVAR_IA: NumericValue
  QUEBRAR_MENSAGENS: boolean
  /** Messages from the owner's phone do not silence the assistant. */
  MODO_CAMPANHA: boolean
  GATILHO_DESATIVAR_IA: string
  GATILHO_ATIVAR_IA: string
  MENSAGEM_APOS_DESATIVAR_IA: string
  MENSAGEM_APOS_ATIVAR_IA: string
  MENSAGEM_PARA_ENVIAR_QUANDO_RECEBER_TIPO_DESCONHECIDO: string
  /** The language of the answers; the window stores "pt_br", "pt_pt", "en" or "es" and speaks it too. */
  LANG: string
  /** Counts in the settings of "default" only: at start, connect every paired instance. */
  AUTO_CONNECT_WHATSAPP: boolean
}

export interface VoiceSettings {
  RESPONDER_AUDIO_POR_VOZ: OnOff
  RESPONDER_APENAS_AUDIO_COM_AUDIO: OnOff
  VOZ_DO_ASSISTENTE: OpenAiVoice
  /** The chosen speaking style, by name and by text. */
  NOME_INSTRUCAO: string
  INSTRUCOES_DE_VOZ: string
  RESPOSTA_FIXA_PDF: OnOff
  MENSAGEM_RESPOSTA_FIXA_PDF: string
}

export type OpenAiVoice =
  | 'alloy'
  | 'ash'
  | 'ballad'
  | 'cedar'
  | 'coral'
  | 'echo'
  | 'fable'
  | 'marin'
  | 'onyx'
  | 'nova'
  | 'sage'
  | 'shimmer'
  | 'verse'

export interface ListSettings {
  /** Answer nobody but the numbers of the selected list. */
  LISTA_RESPONDER: OnOff
  SOMENTE_RESPONDER: NumberList[]
  LISTA_SELECIONADA_RESPONDER: string
  /** Never answer the numbers of the selected list. */
  LISTA_EXCLUSAO: OnOff
  NAO_RESPONDER: NumberList[]
  LISTA_SELECIONADA_EXCLUIR: string
  LISTA_ARQUIVOS: OnOff
  LISTA_DE_ARQUIVOS_COMPLETA: FileList[]
  LISTA_SELECIONADA_ARQUIVOS: string
}

export interface NumberList {
  nome: string
  /** As typed or imported. */
  numeros: string[]
}

/** Files that are sent on a trigger text; the n-th prompt and message belong to the n-th file. */
export interface FileList {
  nome: string
  arquivos: string[]
  prompts: string[]
  mensagens?: string[]
}

/** The limits of a booking are stored as the label that was chosen, in the window's language at that moment. */
export interface BookingSettings {
  AGENDAMENTO_FLAG: boolean
  /** The wish to book is recognised by a model; otherwise by the keyword. */
  AGENDAMENTO_COM_IA: boolean
  PALAVRA_CHAVE: string
  CONTAS_GOOGLE: GoogleAccount[]
  CONTA_GOOGLE_SELECIONADA: string
  CONTAS_TAVREL: TavrelAccount[]
  CONTA_TAVREL_SELECIONADA: string
  /** Customers get the booking service's link instead of a booking made in the chat. */
  DIRECIONAR_AGENDAMENTOS_PARA_TAVREL: boolean
  DIAS_ATIVOS: Record<Weekday, boolean>
  HORARIOS: Record<Weekday, WeekdayHours>
  HORARIOS_PAUSA: Record<Weekday, WeekdayHours>
  TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO: string
  DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO: string
  /** "HH:MM". */
  DURACAO_AGENDAMENTO: string
  AGENDAMENTOS_SIMULTANEOS: string
  PAUSA_ENTRE_AGENDAMENTOS: string
  HABILITAR_MEET: boolean
  NOME_PADRAO_AGENDAMENTO: string
  /** Which details of a client the dialogue asks for, and under which names. */
  CAMPOS: Record<ClientDetail, boolean>
  NOME_CAMPOS: Record<ClientDetail, string>
}

export interface GoogleAccount {
  email: string
  acessToken: string
  refreshToken: string
}

export interface TavrelAccount {
  email: string
}

export type Weekday = 'domingo' | 'segunda' | 'terca' | 'quarta' | 'quinta' | 'sexta' | 'sabado'

/** "HH:MM" each, or "" when not set. */
export interface WeekdayHours {
  inicio: string
  fim: string
}

export type ClientDetail = 'nome' | 'empresa' | 'assunto' | 'email_cliente'

export interface FollowUpSettings {
  FOLLOW_UP: OnOff
  /** Minutes. */
  TEMPO_INATIVIDADE_FOLLOW_UP: NumericValue
  TABEL_FOLLOW_UP: FollowUpStep[]
  MODEL_FOLLOWUP: 'com-ia' | 'texto-fixo'
  IA_FOLLOW_UP: AiEngine
  MODEL_IA_FOLLOW_UP: string
  COMPROU_FOLLOWUP: OnOff
  PALAVRA_CHAVE_STATUS_COMPROU_FOLLOWUP: string
  OPT_OUT_FOLLOWUP: OnOff
  PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP: string
}

export interface FollowUpStep {
  /** Compared as text: 1 and "1" are the same step. */
  id: NumericValue
  /** The wait before the step, two digits each. */
  tempo: { dias: string; horas: string; minutos: string }
  prompt: string
  /** A file name in the instance's follow-up folder, or "". */
  midia: string
}

export interface NoticeSettings {
  /** The staff's numbers: digits with the country code. */
  NUMEROS_NOTIFICACAO: string[]
  AGENDAMENTO_GOOGLE_CALENDAR: OnOff
  FUNIL_FOLLOWUP: OnOff
  EVENTO_COMPROU: OnOff
  EVENTO_OPT_OUT: OnOff
  RESUMO_HABILITADO: boolean
  IA_PARA_INTENCAO: boolean
  INTENCAO_1_ATIVO: boolean
  INTENCAO_1_MENSAGEM: string
  INTENCAO_2_ATIVO: boolean
  INTENCAO_2_MENSAGEM: string
  INTENCAO_3_ATIVO: boolean
  INTENCAO_3_MENSAGEM: string
  MENSAGEM_NOTIFICACAO: string
  IA_DESATIVADA: boolean
  /** Silence the assistant in a chat for which a notice went out. */
  ASSISTENTE_AO_SOLICITAR_RESUMO: boolean
}

export interface BillingSettings {
  ASAAS: boolean
  ASAAS_KEY: string
  INTENCAO_ASAAS: string
  INTENCAO_ASAAS_COM_IA: boolean
}

export interface CampaignSettings {
  DISPARO_INTELIGENTE_ATIVO: boolean
  /** Opens the registration of a campaign over chat; while it is empty, nothing does. */
  SENHA_DISPARO_IA: string
  IA_DISPARO_INTELIGENTE: AiEngine
  MODEL_IA_DISPARO_INTELIGENTE: string
  /** The window's copy; the campaigns live in a file of their own. */
  CAMPANHAS_DISPARO_INTELIGENTE: CampaignRecord[]
  /** Numbers that no campaign ever writes to. */
  BLACKLIST_DISPARO_INTELIGENTE: string[]
}

/** Empty texts stand for the survey's own. */
export interface RatingSettings {
  ANALYTICS_HABILITADO: boolean
  /** Minutes of silence before the warning. */
  ANALYTICS_TEMPO_INATIVIDADE_AVISO: NumericValue
  /** The older name of the same delay, which counts when the newer one is empty. */
  ANALYTICS_TEMPO_INATIVIDADE: NumericValue
  /** Minutes from the warning to the end of the conversation. */
  ANALYTICS_TEMPO_INATIVIDADE_ENCERRAMENTO: NumericValue
  ANALYTICS_MENSAGEM_INATIVIDADE: string
  ANALYTICS_MENSAGEM_AVALIACAO: string
  ANALYTICS_MENSAGEM_AGRADECIMENTO: string
  ANALYTICS_OPERACAO_1_3_ESTRELAS_ATIVO: boolean
  ANALYTICS_OPERACAO_1_3_ESTRELAS_CAMPO_1: string
  ANALYTICS_OPERACAO_1_3_ESTRELAS_CAMPO_2: string
  ANALYTICS_OPERACAO_1_3_ESTRELAS_CAMPO_3: string
  ANALYTICS_OPERACAO_4_5_ESTRELAS_ATIVO: boolean
  ANALYTICS_OPERACAO_4_5_ESTRELAS_CAMPO_1: string
  ANALYTICS_OPERACAO_4_5_ESTRELAS_CAMPO_2: string
  ANALYTICS_OPERACAO_4_5_ESTRELAS_CAMPO_3: string
}

/** What has no default: absent until somebody sets it. */
export interface AddedSettings extends DurationParts {
  FLUXO_ATIVO: boolean
  FLUXOS: FlowRecord[]
  /** Absent counts as Google Calendar. */
  TIPO_CALENDARIO: 'google' | 'tavrel'
  GEMINI_VOICE: GeminiVoice
  GOOGLE_ACCESS_TOKEN: string
  GOOGLE_REFRESH_TOKEN: string
  TAVREL_ATIVO: boolean
  TAVREL_TOKEN: string
  MORVANE_ATIVO: boolean
  MORVANE_TOKEN: string
  ONDRIX_URL: string
  ONDRIX_API_KEY: string
  instanceId: string
}

export type GeminiVoice = 'Kore' | 'Puck' | 'Charon' | 'Fenrir' | 'Astra'

export interface FlowRecord {
  /** The time of creation in milliseconds. */
  id: string
  nome: string
  palavraChave: string
  webhookUrl: string
  desativarAposTempo: boolean
  tempoDesativar: string
  apenasWebhookSaida: boolean
  gatilhoPorConversaIniciada: boolean
  notificarAgendamentos: boolean
  notificarResumoConversa: boolean
  notificarFollowUp: boolean
}

/** The waiting times that the window shows in four fields, and stores again as they were typed. */
export type DurationKey =
  | 'SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA'
  | 'TEMPO_PARA_ENVIAR_A_PRIMEIRA_MENSAGEM_EM_SEGUNDOS'
  | 'HORAS_PARA_REATIVAR_IA'
export type DurationParts = Record<`${DurationKey}_${'days' | 'hours' | 'minutes' | 'seconds'}`, number>
