import { defaultSettings } from '../../shared/defaults.ts'
import { isSameJson } from '../../shared/merge.ts'
import type { FlowRecord, InstanceSettings } from '../../shared/settings.ts'
import { addedSettings, isRecord, isSameKind } from './upgrade.ts'

const texts = ['']
const numberLists = [{ nome: '', numeros: texts }]

const flow: FlowRecord = {
  id: '',
  nome: '',
  palavraChave: '',
  webhookUrl: '',
  desativarAposTempo: false,
  tempoDesativar: '',
  apenasWebhookSaida: false,
  gatilhoPorConversaIniciada: false,
  notificarAgendamentos: false,
  notificarResumoConversa: false,
  notificarFollowUp: false,
}

/** A value of the right kind for every setting; the first item of a list stands for all that it may hold. */
const examples = {
  ...addedSettings,
  ...defaultSettings,
  SOMENTE_RESPONDER: numberLists,
  NAO_RESPONDER: numberLists,
  LISTA_DE_ARQUIVOS_COMPLETA: [{ nome: '', arquivos: texts, prompts: texts, mensagens: texts }],
  TABEL_FOLLOW_UP: defaultSettings.TABEL_FOLLOW_UP.map(step => ({ ...step, prompt: '' })),
  NUMEROS_NOTIFICACAO: texts,
  BLACKLIST_DISPARO_INTELIGENTE: texts,
  CAMPANHAS_DISPARO_INTELIGENTE: [{}],
  FLUXOS: [flow],
}

/**
 * The same record, but nothing in it is null or of another kind than the application expects: a file that was edited
 * by hand or came with a backup may hold anything, and one such value would keep every customer from an answer.
 */
export function repairSettings(record: InstanceSettings): InstanceSettings {
  const entries = Object.entries(record).map(([key, value]) => {
    const usable = Object.hasOwn(examples, key) ? settingFrom(value, key as keyof typeof examples) : value
    if (!isSameJson(usable, value)) console.warn(`⚠️ Configuração incompleta ou inválida, corrigida: ${key}`)
    return [key, usable]
  })
  return Object.fromEntries(entries.filter(([, value]) => value !== undefined))
}

/** In capitals or not. */
const isEngine = (name: unknown): boolean => /^(gpt|gemini|grok|ondrix)$/i.test(String(name))

/** What has no default is absent until somebody sets it. */
function settingFrom(value: unknown, key: keyof typeof examples): unknown {
  const isUsable = isSameKind(value, examples[key]) && (key !== 'AI_SELECTED' || isEngine(value))
  if (isUsable) return usablePart(value, examples[key])
  return structuredClone((defaultSettings as Partial<typeof examples>)[key])
}

/** The example stands in for what cannot be used, and an empty list for one that is missing. */
function usablePart(value: unknown, example: unknown): unknown {
  if (!isSameKind(value, example)) return Array.isArray(example) ? [] : example
  if (Array.isArray(value)) return usableItems(value, (example as unknown[])[0])
  if (isRecord(value)) {
    const parts = Object.entries(example as object).map(([key, part]) => [key, usablePart(value[key], part)])
    return { ...value, ...Object.fromEntries(parts) }
  }
  return example === '' ? String(value) : value
}

/** Texts keep their places, because the n-th prompt belongs to the n-th file. */
const usableItems = (items: unknown[], example: unknown): unknown[] =>
  (isRecord(example) ? items.filter(isRecord) : items).map(item => usablePart(item, example))
