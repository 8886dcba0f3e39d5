export const switchedOff = 'O assistente foi desativado nesta conversa.'
export const switchedOn = 'O assistente foi ativado nesta conversa.'
export const sendAgain = 'Sua última mensagem chegou ilegível para mim. Você pode enviá-la de novo, por favor?'

// Stands before what the shop has written to the customer without the model.
export const shopWrote = '[Outras mensagens da loja para o cliente]'
