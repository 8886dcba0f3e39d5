import { LatestMap } from '../../latest-map.ts'

/** What people add without meaning anything by it. */
const courtesies = [
  'por ?(favor|gentileza|fa|fis)|p[fv]{1,2}|pfvr|please|desculp[ae]|disculp[ae]|perdon|sorry',
  'muit[oa]s? (obrigad[oa]|gracias)|obrigad[oa]s?|brigad[oa]|obg|valeu|vlw',
  '((muchas|muchisimas|mil) )?gracias|(many )?thanks( a lot| so much)?|thank (you|u)( (so|very) much)?|thx|cheers|pl[sz]',
]
const inCourtesy = new RegExp(`(?<!\\p{L})(${courtesies.join('|')})(?!\\p{L})`, 'gu')

/** Every stage of a turn looks at the same text, and at the same words of the owner. */
function remembering(find: (text: string) => string): (text: string) => string {
  const found = new LatestMap<string, string>(20)
  return text => {
    const known = found.get(text)
    if (known !== undefined) return known
    const result = find(text)
    found.set(text, result)
    return result
  }
}

const bare = remembering(text =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    // Many type "dont".
    .replace(/['’]/g, '')
    // "Simmm", "nãooo"
    .replace(/(\p{L})\1{2,}/gu, '$1')
    .replace(/[^\p{L}\p{N}?]+/gu, ' ')
    .trim(),
)

/**
 * A short message without what makes it look different: capitals, accents, signs, emojis, a thanks or a please. "*SAIR*,
 * por favor 🙏" is "sair". A question stays one.
 */
export const plainWords = remembering(text => {
  const words = bare(text)
  return words.replace(inCourtesy, ' ').replace(/ +/g, ' ').trim() || words
})

/**
 * Whether somebody says just the word that the owner has chosen for something, with whatever courtesy. What belongs to the
 * word counts: "não" is not "Não, obrigado".
 */
export function isWord(text: string, word: string): boolean {
  const wanted = bare(word)
  if (!wanted) return word.trim() !== '' && text.trim() === word.trim()
  return [bare(text), plainWords(text)].includes(wanted)
}

/** Whether a text is nothing but a thanks or a please. */
export const isCourtesy = (text: string): boolean => bare(text).replace(inCourtesy, '').trim() === ''

const setOf = (words: string) => new Set(words.split(' '))

/** The words of a plain answer: at least one that says it, and none but those that may stand beside it. */
const answers = {
  no: [
    setOf('nao n nn nope no nop nel nah negativo nada nenhum nenhuma nunca nothing none not dont ninguno ninguna'),
    setOf(
      'quero precisa preciso e mesmo so isso melhor eu agora tenho ha tem por enquanto thats all right now quiero eso es todo ahora i im its fine good do want need to think any asi esta bien seria ya me interesse interessa interessado interessada estou to interes interesa interested really ja que disse falei les dije',
    ),
  ],
  yes: [
    setOf(
      'sim siim sm s ss aham ahan uhum claro exato exatamente confirmo confirmado positivo certeza yes yep yeah yea yup aye sure correct ahead course absolutely definitely si sip dale supuesto correcto simon orale andale arre va sale',
    ),
    setOf(
      'pode podem ser quero queria eu mesmo ok okay ta bom beleza blz bora certo perfeito isso e com que do it go of thats i want fine great perfect works good for me quiero por esta bien',
    ),
  ],
} as const

/** A plain yes or no, with whatever courtesy; nothing where a text says more or less than that. */
export function yesOrNoIn(text: string): 'yes' | 'no' | undefined {
  if (/^\s*(👍|✅|👌|☑️|✔️)\p{Emoji_Modifier}?\s*$/u.test(text)) return 'yes'
  if (/^\s*(👎|❌|🚫)\p{Emoji_Modifier}?\s*$/u.test(text)) return 'no'
  const plain = plainWords(text)
  if (/^(do( it)?|go (on|for it))$/.test(plain)) return 'yes'
  const words = plain.split(' ')
  const says = ([saying, beside]: (typeof answers)['yes' | 'no']) =>
    words.some(word => saying.has(word)) && words.every(word => saying.has(word) || beside.has(word))
  return says(answers.no) ? 'no' : says(answers.yes) ? 'yes' : undefined
}

const agreeing = new Set([
  ...answers.yes[0],
  ...setOf('pode podem pd isso ok okay certo beleza blz perfeito ta fechado fechou combinado confirma bora vale ya'),
  ...setOf(
    'fine good great perfect lovely brilliant cool right works confirm perfecto genial bien asi acuerdo adelante listo favor porfa please',
  ),
])

const hesitating =
  /^(nao? |no )?(pera|esper[ae](te|me|n)?|aguanta|calma|opa|ops|wait|(hang|hold) on|actually|oops|one (sec|second|moment))( |$)/

/** Whether a yes is among somebody's words, and not taken back by his last message: "sim", "não, espera". */
export function holdsYes(text: string): boolean {
  if (yesOrNoIn(text) === 'yes') return true
  const last = text.trim().split('\n').at(-1)!
  const isTakenBack = yesOrNoIn(last) === 'no' || hesitating.test(plainWords(last))
  return (
    !isTakenBack &&
    plainWords(text)
      .split(' ')
      .some(word => agreeing.has(word))
  )
}

const leaving = [
  '(eu )?(ja )?desist[io]( de (tudo|agendar|marcar|cadastrar))?',
  '(ah |entao )?deixa( (pra|para) la| quieto| assim| isso)?',
  '(ah )?esquece( isso| tudo)?|esqueca',
  '(eu )?nao (quero|preciso|vou querer) mais( nao| isso)?',
  '(deixa|fica) (para|pra) (a )?proxima',
  '(eu )?ja (comprei|aluguei|fechei|marquei|consegui|achei|encontrei|resolvi) (em |com |n[oa] )?outr[oa]( \\w+)?',
  '(eu )?ja (marquei|agendei)( (com [ao] \\w+|n[ao] \\w+|ai|pessoalmente|pelo \\w+))*',
  'mudei de ideia|outra hora|outro dia eu vejo|depois eu vejo|agora nao da',
  '(quero )?(sair( d[oa] (agendamento|cadastro|conversa))?|parar|cancelar tudo)|cancela tudo|cancela|cancelar|para',
  '(actually )?(never mind|nevermind|nvm|forget (it|about it)|(ive |i )?(give up|changed my mind)|cancel|stop|exit|quit|leave( it)?)',
  '(i )?((dont|do not) (want|need) (it|this|to) any ?more|no longer (want|need) (it|this|to))|(maybe|some) (an)?other time',
  'olvidalo|dejalo( asi)?|ya no( lo)? quiero|no quiero mas|mejor no|cambie de (idea|opinion)|me arrepenti|cancela(r|lo|la)|salir',
  'mejor (luego|despues)|(mejor )?(luego|despues|al rato) (te|le|les|lo) (digo|aviso|confirmo|veo|checo)|ahorita no( puedo)?',
]
const gives = new RegExp(`^((nao|no|ay|ya) )*(${leaving.join('|')})$`, 'u')

/** Whether somebody no longer wants what he was about to do: "deixa pra lá", "não quero mais, obrigada". */
export const givesUpIn = (text: string): boolean =>
  [text, text.trim().split('\n').at(-1)!].some(words => gives.test(plainWords(words)))

/** How people say the numbers from 0 on. */
const numbers = [
  'zero|cero',
  'um|uma|primeir[oa]|one|first|un[oa]|primer[oa]?',
  'dois|duas|segund[oa]|two|second|dos',
  'tres|terceir[oa]|three|third|tercer[oa]?',
  'quatro|quart[oa]|four|fourth|cuatro|cuart[oa]',
  'cinco|quint[oa]|five|fifth',
  'seis|sext[oa]|six|sixth',
  'sete|setim[oa]|seven|seventh|siete|septim[oa]',
  'oito|oitav[oa]|eight|eighth|ocho|octav[oa]',
  'nove|non[oa]|nine|ninth|nueve|noven[oa]',
  'dez|decim[oa]|ten|tenth|diez',
].map(forms => new RegExp(`^(${forms})$`))
const weekday = /^(segunda|quarta|quinta|sexta)$/

/** What may stand around it. */
const choosing =
  /^(?:(?:quero|prefiro|pode ser|quiero|prefiero|i want) )?(?:(?:[ao]|the|el|la) )?(?:(?:opcao|numero|option|number|opcion) )?([a-z]+|\d+)(?: (?:opcao|option|one|opcion))?$/

/** The number by which somebody chooses from a list: "2", "o segundo", "a opção três, por favor". */
export function entryIn(text: string): number | undefined {
  const words = plainWords(text)
  const [, word = ''] = choosing.exec(words) ?? []
  // "-1" is on no list, and whoever says "segunda" alone means Monday.
  if (!word || weekday.test(words) || text.trim().startsWith('-')) return undefined
  const entry = /\d/.test(word) ? Number(word) : numbers.findIndex(forms => forms.test(word))
  return entry < 0 ? undefined : entry
}
