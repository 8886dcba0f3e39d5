export const switchedOff = 'O assistente foi desativado nesta conversa.'
export const switchedOn = 'O assistente foi ativado nesta conversa.'
export const sendAgain = 'Sua última mensagem chegou ilegível para mim. Você pode enviá-la de novo, por favor?'
