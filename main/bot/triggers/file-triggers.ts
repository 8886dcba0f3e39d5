import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { FileList, InstanceSettings } from '../../../shared/settings.ts'
import { getArquivosDir, isPlainFileName } from '../../storage/index.ts'
import { ChatMap, hasJustShown, registerWordsOnHistory } from '../chat/index.ts'
import { wordsBefore } from '../flows/index.ts'
import { generateMessageWithGPT, matchWithAI } from '../llm/index.ts'
import { bringsFile, gistForModel, gistOf } from '../media/index.ts'
import { saysWord, type Turn, wishStage } from '../turn.ts'
import { textsOf } from './texts.ts'

const isOn = (settings: InstanceSettings): boolean => Boolean(selectedList(settings)?.prompts.length)

/** Sends the file of the owner's list that the customer asks for, in the words of its trigger or in others. */
export const fileTriggers = wishStage(isOn, wantedEntry, async (turn, { list, entry }) => {
  await sendEntry(turn, list, entry)
  return `o arquivo "${list.prompts[entry]}"`
})

/** The files that each chat has got. */
const sent = new ChatMap<Set<string>>()

async function wantedEntry(turn: Turn): Promise<{ list: FileList; entry: number } | undefined> {
  const list = selectedList(turn.settings)!
  const named = namedEntry(turn, list)
  const entry =
    named ??
    (await matchWithAI({
      message: await gistOf(turn),
      before: wordsBefore(turn),
      prompts: list.prompts,
      facts: factsFor(turn, list),
      instanceId: turn.instanceId,
    }))
  return entry === undefined ? undefined : { list, entry }
}

/** Who has the price list and asks for one more price wants the price; so does who asks it of what he shows. */
function factsFor(turn: Turn, { arquivos }: FileList): (string | false)[] {
  const had = arquivos.flatMap((file, place) => (sent.get(turn)?.has(file) ? place : []))
  const isShowing = turn.heard.some(({ msg }) => bringsFile(msg)) || hasJustShown(turn)
  return [
    had.length > 0 && `O cliente já recebeu: ${had}. Isso só conta quando ele pede para receber de novo.`,
    isShowing &&
      'O cliente enviou uma foto ou outro arquivo junto ou pouco antes: perguntar sobre isso não é pedir nada.',
  ]
}

function selectedList(settings: InstanceSettings): FileList | undefined {
  if (settings.LISTA_ARQUIVOS !== 'habilitada' || !settings.LISTA_SELECIONADA_ARQUIVOS) return undefined
  return settings.LISTA_DE_ARQUIVOS_COMPLETA.find(({ nome }) => nome === settings.LISTA_SELECIONADA_ARQUIVOS)
}

/** The position of the first trigger that the customer wrote as it stands. */
function namedEntry(turn: Turn, { prompts }: FileList): number | undefined {
  const entry = prompts.findIndex(prompt => saysWord(turn, prompt))
  return entry < 0 ? undefined : entry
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
  registerWordsOnHistory(turn, await gistForModel(turn))
  await turn.say(mensagens?.[entry] ?? '', { isNews: true, hasMore: true })
  const relatedMessage = await generateMessageWithGPT({ fileName, instanceId, currentMessage: text })
  const wasSent = await turn.sendFile(filePath, relatedMessage ?? texts.fileCaption, { isNews: true })
  if (wasSent) sent.set(turn, (sent.get(turn) ?? new Set()).add(fileName))
  else await turn.say(texts.fileNotSent)
}
