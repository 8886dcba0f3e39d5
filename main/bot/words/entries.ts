import { plainWords } from './plain-words.ts'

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
const dayOrHour = /(?<!(^| )(a|la) )(segunda|quarta|quinta|sexta)$|^a uma$/

/** What may stand around it. */
const choosing = new RegExp(
  [
    '^(?:(?:quero|prefiro|escolho|pode ser|vou (?:querer|de)|fico com|quiero|prefiero|i want|ill take) )?',
    '(?:(?:[ao]|the|el|la) )?(?:(?:opcao|opc?|numero|num|nº?|option|number|opcion) )?',
    '(?:([a-z]+)|(\\d+)[oaºª]?)(?: (?:opcao|option|one|opcion))?$',
  ].join(''),
)

/** The number by which somebody chooses from a list: "2", "o segundo", "a opção três, por favor". */
export function entryIn(text: string): number | undefined {
  const words = plainWords(text)
  const [, word = '', digits] = choosing.exec(words) ?? []
  // "-1" is on no list, whoever says "segunda" or "pode ser quinta" means the day, and "à uma" the hour.
  if (dayOrHour.test(words) || text.trim().startsWith('-')) return undefined
  const entry = digits ? Number(digits) : numbers.findIndex(forms => forms.test(word))
  return entry < 0 ? undefined : entry
}
