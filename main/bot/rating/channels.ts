import { onMessage } from '../../shell/index.ts'

/** Gives the window the ratings that it asks for. */
export function ratingChannels(): void {
  onMessage('load-avaliacoes', async (page, instanceId) => {
    const { carregarAvaliacoes } = await import('./ratings.ts')
    const ratings = carregarAvaliacoes(instanceId)
    page.send('load-avaliacoes-reply', ratings, instanceId)
    console.log(`✅ [${instanceId}] Avaliações na janela: ${ratings.length}`)
  })
}
