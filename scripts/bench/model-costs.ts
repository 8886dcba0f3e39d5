import { type AiEngine, type InstanceSettings, type Weekday, weekdays } from '../../shared/settings.ts'
import type { World } from '../../simulator/index.ts'

const instructions = 'O corte custa R$ 50,00. '.repeat(1000).slice(0, 20_000)

const always = { inicio: '00:00', fim: '23:59' }
const everyDay = <T>(value: T) => Object.fromEntries(weekdays.map(day => [day, value])) as Record<Weekday, T>

/** Everything that has a model look at what customers write, and much that the owner has told it. */
export const everythingOn = (engine: AiEngine): Partial<InstanceSettings> => ({
  AI_SELECTED: engine,
  OPENAI_KEY: 'key',
  OPENAI_ASSISTANT_INSTRUCTIONS: instructions,
  GEMINI_KEY: 'key',
  GEMINI_PROMPT: instructions,
  GROK_API_KEY: 'key',
  GROK_PROMPT: instructions,
  RESUMO_HABILITADO: true,
  IA_PARA_INTENCAO: true,
  INTENCAO_1_ATIVO: true,
  INTENCAO_1_MENSAGEM: 'fazer uma reclamação',
  INTENCAO_2_ATIVO: true,
  INTENCAO_2_MENSAGEM: 'falar com um atendente',
  INTENCAO_3_ATIVO: true,
  INTENCAO_3_MENSAGEM: 'trabalhar na loja',
  ASAAS: true,
  INTENCAO_ASAAS_COM_IA: true,
  LISTA_ARQUIVOS: 'habilitada',
  LISTA_DE_ARQUIVOS_COMPLETA: [
    { nome: 'lista 1', arquivos: ['a.pdf', 'b.pdf'], prompts: ['catálogo', 'endereço'], mensagens: ['', ''] },
  ],
  AGENDAMENTO_FLAG: true,
  CONTAS_GOOGLE: [{ email: 'loja@gmail.com', acessToken: '', refreshToken: 'key-loja@gmail.com' }],
  CONTA_GOOGLE_SELECIONADA: 'loja@gmail.com',
  DIAS_ATIVOS: everyDay(true),
  HORARIOS: everyDay(always),
  FOLLOW_UP: 'habilitada',
  IA_FOLLOW_UP: engine,
  OPT_OUT_FOLLOWUP: 'habilitada',
})

/** What the model services get. */
interface ModelCost {
  requests: number
  letters: number
}

export type ModelCosts = Record<'a message' | 'a message in a booking' | 'a follow-up', ModelCost>

/** What a shop with everything on pays for. */
export async function modelCosts({ models, passes, phone }: World): Promise<ModelCosts> {
  const ana = phone('5511988887777', 'Ana')
  async function costOf(work: () => Promise<unknown>): Promise<ModelCost> {
    const before = models.requests.length
    await work()
    const texts = models.requests.slice(before).map(({ body }) => JSON.stringify(body))
    return { requests: texts.length, letters: texts.join('').length }
  }
  const says = (words: string) =>
    costOf(async () => {
      await ana.writes(words)
      await passes('30s')
    })
  const message = await says('Quanto custa o corte?')
  const followUp = await costOf(() => passes('80m'))
  for (const words of ['Quero marcar um horário', '1']) await says(words)
  const inBooking = await says('Pode ser na quinta')
  return { 'a message': message, 'a message in a booking': inBooking, 'a follow-up': followUp }
}
