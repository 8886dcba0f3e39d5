import type { InstanceSettings } from '../../shared/settings.ts'
import { changeSettings, useDashboard } from '../dashboard/index.ts'
import { type TextKey, translate } from '../i18n/index.ts'

type IdOf<Key> = Key extends `voicesT.${infer Id}` ? Id : never
export type VoiceStyleId = IdOf<TextKey>

/** The speaking styles, in the order in which they are offered. */
export const voiceStyles = Array.from({ length: 38 }, (_, index) => `${index + 1}` as VoiceStyleId)

/** The settings hold a style as its name, in the language of that moment, and as what the speech service is told. */
export async function chooseVoiceStyle(id: VoiceStyleId): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  changeSettings(await load(id), selectedInstance)
}

/** Gives an account that speaks without a style the first one; what it has of a style stays. */
export async function completeVoiceStyle(): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const usual = await load('1')
  changeSettings(
    ({ NOME_INSTRUCAO, INSTRUCOES_DE_VOZ }) => ({
      NOME_INSTRUCAO: NOME_INSTRUCAO || usual.NOME_INSTRUCAO,
      INSTRUCOES_DE_VOZ: INSTRUCOES_DE_VOZ || usual.INSTRUCOES_DE_VOZ,
    }),
    selectedInstance,
  )
}

export const speaksWithoutStyle = (settings: InstanceSettings): boolean =>
  settings.RESPONDER_AUDIO_POR_VOZ === 'habilitada' && !(settings.NOME_INSTRUCAO && settings.INSTRUCOES_DE_VOZ)

/** The style of an instruction text, which is the same in every language. */
export async function styleOf(instructions: string): Promise<VoiceStyleId | undefined> {
  const { voiceInstructions } = await import('./instructions.ts')
  return voiceStyles.find(id => voiceInstructions[id] === instructions)
}

async function load(id: VoiceStyleId) {
  const { voiceInstructions } = await import('./instructions.ts')
  return { NOME_INSTRUCAO: translate(`voicesT.${id}`), INSTRUCOES_DE_VOZ: voiceInstructions[id] }
}
