import { channels } from '../../../shared/channels.ts'
import { onCall, onMessage, onPageOpened, onQuit } from '../../shell/index.ts'
import { socketClients } from '../../state.ts'
import { catchUp } from '../status.ts'
import { connectWhatsApp, endAllSessions } from './on-demand.ts'

/** What the window's buttons do to the connections, and what a new page hears of them. */
export function connectionChannels(): void {
  onMessage(channels.START_WHATS, async (_page, instanceId) => {
    if (!socketClients.get(instanceId)) await connectWhatsApp(instanceId)
  })
  onMessage(channels.DISCONNECT_WHATSAPP, async (page, instanceId) => {
    page.send('disconnect-whats-reply', await logOut(instanceId))
  })
  onCall(channels.DISCONNECTED_ALL, closeAll)
  onPageOpened(catchUp)
  onQuit(endAllSessions)
}

async function logOut(instanceId: string): Promise<{ success: boolean; message: string }> {
  console.log(`Desconectando a instância: ${instanceId}`)
  const session = socketClients.get(instanceId)
  if (!session) {
    console.log(`Erro: nenhuma instância ativa encontrada: ${instanceId}`)
    return { success: false, message: 'Instância não encontrada.' }
  }
  try {
    await session.logout()
    console.log(`Instância desconectada com sucesso: ${instanceId}`)
    return { success: true, message: 'Instância desconectada com sucesso.' }
  } catch (error) {
    console.error('❌ Erro ao desconectar a instância:', error)
    return { success: false, message: 'Erro ao desconectar a instância.' }
  }
}

/** Closes every connection and keeps every account paired: each account connects again by itself. */
function closeAll(): true {
  for (const [instanceId, session] of socketClients) {
    session?.end(new Error('Sessão encerrada pelo aplicativo'))
    socketClients.set(instanceId, undefined)
  }
  return true
}
