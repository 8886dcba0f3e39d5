export const fileCaption = 'Aqui está o arquivo que você pediu! 😊'
export const fileNotFound = 'Desculpe! Não encontrei o arquivo que você pediu. 😕'
export const fileNotSent = 'Desculpe! Não consegui enviar o arquivo que você pediu. 😕'
