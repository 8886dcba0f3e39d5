import { onMessage } from '../../shell/index.ts'
import { carregarAvaliacoes } from './ratings.ts'

/** What the window can ask for about ratings. */
export function ratingChannels(): void {
  onMessage('load-avaliacoes', (page, instanceId) => {
    const ratings = carregarAvaliacoes(instanceId)
    page.send('load-avaliacoes-reply', ratings, instanceId)
    console.log(`✅ [${instanceId}] Avaliações na janela: ${ratings.length}`)
  })
}
