import { existsSync } from 'node:fs'
import { extname, join, parse } from 'node:path'
import { extension } from 'mime-types'
import { campaignFileKind } from '../../../../shared/campaigns.ts'
import type { WaMessage } from '../../../../shared/whatsapp.ts'
import { getArquivosDisparoInteligenteDir, isPlainFileName, makeFolder, replaceFile } from '../../../storage/index.ts'
import { download, partOf, whenThereIsRoom } from '../../media/index.ts'
import type { CampaignDraft } from './draft.ts'

const MOST_BYTES = 16 * 2 ** 20

/** The name of a message's file; nothing where there is none that a campaign can send. */
export function fileNameIn(msg: WaMessage): string | undefined {
  const name = nameOf(msg)
  return name && campaignFileKind(name) ? name : undefined
}

function nameOf(msg: WaMessage): string | undefined {
  const document = partOf(msg, 'documentMessage')
  if (document) return documentName(document)
  if (partOf(msg, 'imageMessage')) return `imagem_${Date.now()}.jpg`
  if (partOf(msg, 'videoMessage')) return `video_${Date.now()}.mp4`
  return partOf(msg, 'audioMessage') ? `audio_${Date.now()}.ogg` : undefined
}

function documentName({ fileName, mimetype }: { fileName?: string | null; mimetype?: string | null }): string {
  const received = fileName?.split(/[/\\]/).at(-1) ?? ''
  const name = isSafe(received) ? received : `documento_${Date.now()}`
  return extname(name) ? name : `${name}.${extension(mimetype ?? '') || ''}`
}

const MOST_NAME_BYTES = 200

/** Whether every system takes a name as it stands. */
const isSafe = (name: string): boolean =>
  isPlainFileName(name) &&
  Buffer.byteLength(name) <= MOST_NAME_BYTES &&
  !/[\p{Cc}<>:"|?*]|[. ]$|^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/iu.test(name)

type Kept = Required<Pick<CampaignDraft, 'midia' | 'nomeMidia' | 'tamanho'>>

/** Keeps the file of a message for a campaign; nothing where it is too large or cannot be fetched. */
export async function keepFile(instanceId: string, msg: WaMessage): Promise<Kept | undefined> {
  try {
    const content = await whenThereIsRoom([msg], () => download(msg, MOST_BYTES))
    const folder = getArquivosDisparoInteligenteDir(instanceId)
    makeFolder(folder)
    const nomeMidia = fileNameIn(msg)!
    const midia = freeName(folder, nomeMidia)
    replaceFile(join(folder, midia), content)
    return { midia, nomeMidia, tamanho: content.length }
  } catch (error) {
    console.error('❌ O arquivo da campanha não pôde ser guardado:', error)
    return undefined
  }
}

/** The file of another campaign with the same name stays. */
function freeName(folder: string, wanted: string): string {
  const { name, ext } = parse(wanted)
  let free = wanted
  for (let copy = 2; existsSync(join(folder, free)); copy++) free = `${name} (${copy})${ext}`
  return free
}
