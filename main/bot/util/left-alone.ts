import { plainWords } from './plain-words.ts'

const messages =
  '((ess[ae]|su|tant|nenhum)as? )?(mensage(m|ns)|msgs?|propagandas?|promoc(ao|oes)|ofertas?|anuncios?|alertas?|avisos?|spam|nada|isso)'

/** How people ask for it who do not know the owner's word for it: campaigns do not name it. */
const requests = [
  `nao (quero|desejo) (mais )?receber (mais )?${messages}`,
  'nao quero mais (ess[ae]s? )?(mensage(m|ns)|msgs?|propagandas?|anuncios?|spam)',
  `(?<!nao (quero|vou) )(parar|deixar) de receber (mais )?${messages}`,
  `nao (me )?(mand|envi)(a|e|ar|em) (mais|nunca mais)( ${messages}|$)`,
  `(para|parar|parem?) (de|com) (me )?(mandar|enviar|encher|incomodar|perturbar|ess[ae]s? ${messages})`,
  `chega de ${messages}`,
  'me deix(a|e|em) em paz',
  'me (tir|remov|exclu)\\w+ d(a|ess[ae]|est[ae]) (sua )?lista|sair d(a|ess[ae]|est[ae]) lista$',
  '(tir|remov|exclu|apag)\\w+ (o )?meu (numero|contato|telefone)( dai| daqui| d(a|ess[ae]) lista)?$',
  'stop (texting|messaging|sending|contacting|writing)|unsubscribe|(remove|take) me (from|off)|no more (messages|ads)',
  '(don t|do not) (text|message|contact|write)( to)? me|leave me alone',
  'no (me )?(mand|envi|escrib)\\w+ mas|no quiero (recibir )?mas (mensajes|publicidad)|dejen? de (escribir|mandar|enviar)',
  '(da|den?)(me)? de baja|borr\\w+ mi (numero|contacto)|dejen?me en paz',
]
const asks = new RegExp(`(^| )(${requests.join('|')})( |$)`)

/** Nobody says this at length; a question such as "por que não me mandam mais ofertas?" asks for the opposite. */
const MOST_LETTERS = 100

/** Whether somebody wants no more messages of the shop's own accord: "para de me mandar mensagem", "me tira dessa lista". */
export const wantsToBeLeftAlone = (text: string): boolean =>
  text
    .split(/(?<=\?)|[.,;!\n]/)
    .some(part => part.length <= MOST_LETTERS && !part.includes('?') && asks.test(plainWords(part)))
