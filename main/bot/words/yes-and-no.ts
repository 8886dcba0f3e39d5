import { plainWords } from './plain-words.ts'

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
      'sim siim sm s ss aham ahan uhum hurum claro exato exatamente isso pode podem bora fechado confirmo confirma confirmar confirmado positivo certeza yes yep yeah yea yup aye sure correct ahead course absolutely definitely si sip dale supuesto correcto simon orale andale arre va sale',
    ),
    setOf(
      'ser marcar quero queria eu mesmo ai ok okay ta bom beleza blz certo perfeito e com que do it go of thats i want fine great perfect works good for me quiero por esta bien',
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

/** Whether somebody begins with a wait: "pera, é pro meu primo". */
export const hesitates = (text: string): boolean => hesitating.test(plainWords(text))

/** Whether a yes is among somebody's words, and not taken back by his last message: "sim", "não, espera". */
export function holdsYes(text: string): boolean {
  if (yesOrNoIn(text) === 'yes') return true
  const last = text.trim().split('\n').at(-1)!
  const isTakenBack = yesOrNoIn(last) === 'no' || hesitates(last)
  return (
    !isTakenBack &&
    plainWords(text)
      .split(' ')
      .some(word => agreeing.has(word))
  )
}
