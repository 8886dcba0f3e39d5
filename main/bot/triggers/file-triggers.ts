import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { FileList, InstanceSettings } from '../../../shared/settings.ts'
import { getArquivosDir, isPlainFileName } from '../../storage/index.ts'
import { generateMessageWithGPT, matchWithAI } from '../llm/index.ts'
import { gistOf } from '../media/index.ts'
import { saysWord, type Turn, type WishStage } from '../turn.ts'
import { textsOf } from './texts.ts'

/** Sends the file of the owner's list that a customer asks for, in the words of its trigger or in others. */
export const fileTriggers: WishStage<number> = {
  isOn: settings => Boolean(selectedList(settings)?.prompts.length),
  async reads(turn) {
    const { prompts } = selectedList(turn.settings)!
    const named = prompts.findIndex(prompt => saysWord(turn, prompt))
    if (named >= 0) return named
    return matchWithAI({ message: await gistOf(turn), prompts, instanceId: turn.instanceId })
  },
  async takes(turn, entry) {
    await sendEntry(turn, selectedList(turn.settings)!, entry)
    return true
  },
}

function selectedList(settings: InstanceSettings): FileList | undefined {
  if (settings.LISTA_ARQUIVOS !== 'habilitada') return undefined
  return settings.LISTA_DE_ARQUIVOS_COMPLETA.find(({ nome }) => nome === settings.LISTA_SELECIONADA_ARQUIVOS)
}

async function sendEntry(turn: Turn, { arquivos, mensagens }: FileList, entry: number): Promise<void> {
  const { instanceId, text } = turn
  const texts = textsOf(instanceId)
  const fileName = arquivos[entry] ?? ''
  const filePath = join(getArquivosDir(instanceId), fileName)
  if (!isPlainFileName(fileName) || !existsSync(filePath)) {
    console.error('❌ Arquivo não encontrado:', filePath)
    await turn.say(texts.fileNotFound)
    return
  }
  await turn.say(mensagens[entry] ?? '')
  const relatedMessage = await generateMessageWithGPT({ instanceId, fileName, text })
  const isSent = await turn.sendFile(filePath, relatedMessage ?? texts.fileCaption)
  if (!isSent) await turn.say(texts.fileNotSent)
}
