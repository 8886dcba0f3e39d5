import { plainWords } from './plain-words.ts'

/** How people say that the customer hears from them later. */
const promises = [
  '(te|lhe) (aviso|falo|ligo|digo|conto|chamo|mando|envio|passo|respondo|retorno|confirmo|explico|dou (um )?retorno)',
  '(ja|logo|depois|mais tarde) (volto|retorno|vejo|vemos|falo|falamos|ligo|respondo|mando)',
  'vou (te \\w+r|ver|olhar|procurar|verificar|conferir|checar|perguntar|consultar|confirmar|falar com)',
  '(so )?um (momento|momentinho|minuto|minutinho|instante)|aguard[ae]|(ja )?estou (vendo|verificando|procurando)',
  '(ill|i will|well|we will|let me|im going to) (check|see(?! you)|ask|look|find out|let you know|get back|call|text|send)|one (moment|minute|second|sec)|hold on',
  '(te|le|les) (aviso|llamo|digo|cuento|mando|envio|paso|respondo|confirmo)|un (momento|momentito|minuto|segundo)',
  '(voy a|dejame|deja|ahorita) (ver|reviso|revisar|pregunto|preguntar|checo|checar|consulto|consultar|confirmar|buscar)',
]
const promising = new RegExp(`(^| )(${promises.join('|')})( |$)`)

/** Whether somebody of the shop says that he gets back to the customer: "vou olhar e te falo". */
export const promisesMore = (text: string): boolean => promising.test(plainWords(text))
