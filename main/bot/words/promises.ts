import { plainWords } from './plain-words.ts'

/** "A Duda te liga", "os rapazes lhe respondem". */
const theyDo = '(te|lhe) ((avis|cham|confirm|envi|fal|lig|mand|pass|retorn)am?|(escrev|respond)em?)'

/** How people say that the customer hears from them later. */
const promises = [
  theyDo,
  '(te|lhe) (aviso|falo|ligo|digo|conto|chamo|mando|envio|passo|respondo|retorno|confirmo|explico|dou (um )?retorno)',
  '(ja|logo|depois|mais tarde) (volto|retorno|vejo|vemos|falo|falamos|ligo|respondo|mando)',
  'vou (te \\w+r|ver|olhar|procurar|verificar|conferir|checar|perguntar|consultar|confirmar|falar com)',
  '(so )?um (momento|momentinho|minuto|minutinho|instante)|aguard[ae]|(to|tou|estou|estamos) (?!esper|aguard|precis|quer)\\w+ndo',
  '(ta|esta|tao|estao) (saindo|indo|chegando|voltando|levando|assando|fazendo|preparando|terminando)|(ta|esta|ja) (a caminho|no forno)',
  'saiu (agora|daqui|(para|pra) (a )?entrega)|(mando|vai) outr[oa]|(em|mais|daqui( a)?|uns|so) \\d+ ?min\\w*',
  '(ill|i will|well|we will|let me|im going to) (check|see(?! you)|ask|look|find out|let you know|get back|call|text|send)|one (moment|minute|second|sec)|hold on',
  '(te|le|les) (aviso|llamo|digo|cuento|mando|envio|paso|respondo|confirmo)|un (momento|momentito|minuto|segundo)',
  '(voy a|dejame|deja|ahorita) (ver|reviso|revisar|pregunto|preguntar|checo|checar|consulto|consultar|confirmar|buscar)',
]
const promising = new RegExp(`(^| )(${promises.join('|')})( |$)`)

/** Whether somebody of the shop says that he gets back to the customer: "vou olhar e te falo". */
export const promisesMore = (text: string): boolean => promising.test(plainWords(text))

const people = {
  pt: '(equipe|time|pessoal|cozinha|setor|suporte|gerencia|atendentes?|responsavel|gerente|colega|especialista|consultora?|alguem|dona|dono)',
  en: '(team|staff|kitchen|someone|somebody|colleague|manager|owner|reception|agents?|representative)',
  es: '(equipo|personal|cocina|encargad[oa]|gerente|alguien|duen[oa]|companer[oa]|asesora?|agente)',
}
const some = '( \\w+){0,5}'
const withYou = 'com (voce|vc|(o|a) senhora?)'

/** How assistants speak of what only a person can do. */
const callings = [
  `${people.pt}${some} (entra\\w* em contato|(te |lhe )?(respond|retorn|lig|avis)\\w+|fala(r|ra)? ${withYou}|(vai|ira|vao) (te )?(verificar|conferir|confirmar|analisar|chamar|enviar|atender( voce)? (em|assim|logo)))`,
  `${theyDo}( |$)`,
  `(vai|ira|vao) ((te|lhe) (respond|retorn|lig|avis|cham|confirm|escrev|pass|mand|envi)\\w+|falar ${withYou})`,
  `(vou|vamos) (verificar|conferir|confirmar|consultar|checar|ver|falar)${some} com (o|a|os|as|nossa|nosso) `,
  '((vou|vamos) avisar|ja avisei|(vou|vamos) (pedir|perguntar) (para|pra)) (o|a|os|as|nossa|nosso) (?!(voce|senhora?) )',
  '(vou|vamos) perguntar (a|ao|aos|as) (?!(sua|seu|data)s? )',
  `(vou|vamos) (re)?passar${some} (para|pra|pro|ao) (?!(a |o )?(voce|senhor))`,
  '(vou|vamos|deix[ae] (eu|me)) verificar( isso| essa informacao| (para|pra) voce| n[oa] \\w+)*( e .*)?$',
  `(vou|vamos|ja|deix[ae] (eu|me)) (te )?(avis|pass|repass|encaminh|perguntar|transfer|cham|acion|verificar)\\w*${some} ${people.pt}`,
  `(avisei|encaminhei|repassei|chamei|acionei)${some} ${people.pt}`,
  '(te|lhe) (damos|daremos) (um )?retorno|retornar(ei|emos)|vou providenciar',
  // Somebody has to make what was ordered, and to set aside what is wanted.
  'pedido( ja)?( foi| esta| ta)? (anotado|confirmado|registrado|recebido|fechado|enviado|encaminhado)',
  '(anotei|registrei|confirmei|fechei)( \\w+){0,2} pedido|separei ([oa] )?(seu|sua) |reservei ',
  '(sua|seu) (mesa|reserva|encomenda) (ja )?(foi|esta|ta) (reservad|confirmad|marcad|agendad|anotad)',
  '(seu|sua)s? \\w+ (ja )?((chega|vai chegar|sai|fica pront[oa]) (em|as|ate)( \\w+){0,3} (min|hora)|(esta|ta) (no forno|a caminho|sendo prepar))',
  'your (order|table|booking) (is|has been) (placed|booked|confirmed|noted|received|on its way)|(ive|i have) (reserved|booked) |your \\w+ (will )?arrives? in( \\w+){0,3} (min|hour)',
  '(tu|su) (pedido|orden|mesa) (ya )?((ha sido|fue|esta|queda|quedo) )?(anotad|confirmad|registrad|recibid|reservad|en camino|llega)|te reserve ',
  `${people.en}${some} will (be in touch|get back|call|contact|check|confirm|reply|answer|send|let you know)`,
  `(ill|i will|let me|well|we will|ive|i have) (check|ask|confirm|speak|talk|pass|forward|transfer|let|have|told)\\w*${some} ${people.en}`,
  `${people.es}${some} (te|se|le) (contact|llam|escrib|respond|pond|comunic|avis|confirm)\\w+`,
  `(voy a|vamos a|dejame|ya) (consult|pregunt|confirm|verific|revis|avis|pas|transfer)\\w+${some} ${people.es}`,
]
const calling = new RegExp(`(^| )(${callings.join('|')})`)

/** Whether an answer says that somebody of the shop sees to something: "vou verificar com a equipe". */
export const promisesPerson = (answer: string): boolean =>
  answer.split(/[.!?\n]/).some(sentence => calling.test(plainWords(sentence)))
