import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { FileList, InstanceSettings } from '../../../shared/settings.ts'
import { getArquivosDir, isPlainFileName } from '../../storage/index.ts'
import { registerWordsOnHistory } from '../chat/index.ts'
import { generateMessageWithGPT, matchWithAI } from '../llm/index.ts'
import { gistForModel, gistOf } from '../media/index.ts'
import { saysWord, type Turn, wishStage } from '../turn.ts'
import { textsOf } from './texts.ts'

const isOn = (settings: InstanceSettings): boolean => Boolean(selectedList(settings)?.prompts.length)

/** Sends the file of the owner's list that the customer asks for, in the words of its trigger or in others. */
export const fileTriggers = wishStage(isOn, wantedEntry, async (turn, { list, entry }) => {
  await sendEntry(turn, list, entry)
  return `o arquivo "${list.prompts[entry]}"`
})

async function wantedEntry(turn: Turn): Promise<{ list: FileList; entry: number } | undefined> {
  const list = selectedList(turn.settings)!
  const named = namedEntry(turn, list)
  const entry =
    named ??
    (await matchWithAI({
      message: await gistOf(turn),
      prompts: list.prompts,
      instanceId: turn.instanceId,
    }))
  return entry === undefined ? undefined : { list, entry }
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
  const relatedMessage = await generateMessageWithGPT({ fileName, instanceId, currentMessage: text })
  const wasSent = await turn.sendFile(filePath, relatedMessage ?? texts.fileCaption, { isNews: true })
  if (!wasSent) await turn.say(texts.fileNotSent)
}
