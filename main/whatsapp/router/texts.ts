export const switchedOff = 'O assistente foi desativado nesta conversa.'
export const switchedOn = 'O assistente foi ativado nesta conversa.'
export const sendAgain = 'Sua última mensagem chegou ilegível para mim. Você pode enviá-la de novo, por favor?'

// Stands for the customer's part where the model reads what the shop has written of its own accord.
export const shopWroteFirst = '[O cliente não escreveu nada; a loja falou primeiro]'
