// Prints how fast and how light the application is, each figure beside what a plain program reaches here and now.
import {
  answeringCosts,
  memoryAtRest,
  modelCostsWith,
  recordsWritten,
  settingsSaved,
  startToWindow,
} from './bench/measures.ts'
import { application, emptyPage } from './bench/programs.ts'

interface Figure {
  name: string
  unit: string
  measure: () => Promise<number>
  plain: { name: string; measure: () => Promise<number> }
}

const figures: Figure[] = [
  {
    name: 'start to window ready',
    unit: 'ms',
    measure: () => startToWindow(application),
    plain: { name: 'an empty page', measure: () => startToWindow(emptyPage) },
  },
  {
    name: 'memory at rest',
    unit: 'MB',
    measure: () => memoryAtRest(application),
    plain: { name: 'the server of an empty page', measure: () => memoryAtRest(emptyPage) },
  },
  {
    name: 'settings saved from the window',
    unit: 'per second',
    measure: settingsSaved,
    plain: { name: 'the record written to a file', measure: recordsWritten },
  },
  {
    name: 'messages answered',
    unit: 'per second',
    measure: async () => (await answeringCosts()).perSecond,
    plain: { name: 'an echo', measure: async () => (await answeringCosts()).echoesPerSecond },
  },
  {
    name: 'a message with 10,000 chats',
    unit: 'µs of work',
    measure: async () => (await answeringCosts()).withManyChats,
    plain: { name: 'with 10 chats', measure: async () => (await answeringCosts()).withFewChats },
  },
  {
    name: 'memory of an idle chat',
    unit: 'bytes',
    measure: async () => (await answeringCosts()).bytesPerChat,
    plain: { name: 'a timer', measure: async () => (await answeringCosts()).bytesPerTimer },
  },
  {
    name: "a campaign's number, 10,000 left",
    unit: 'ms',
    measure: async () => (await answeringCosts()).perCampaignNumber,
    plain: { name: 'the send itself', measure: async () => (await answeringCosts()).perMessage },
  },
]

for (const { name, unit, measure, plain } of figures) {
  const [ours, theirs] = [await measure(), await plain.measure()].map(value => Math.round(value).toLocaleString('en'))
  console.log(`${`${name}:`.padEnd(32)} ${`${ours} ${unit}`.padEnd(18)} ${plain.name}: ${theirs}`)
}

console.log("\nWhat the models get, of which the owner's instructions are 20,000 letters:")
for (const engine of ['GPT', 'GEMINI', 'GROK'] as const) {
  for (const [what, { requests, letters }] of Object.entries(await modelCostsWith(engine))) {
    console.log(`${`${engine}, ${what}:`.padEnd(32)} requests: ${requests}, letters: ${letters.toLocaleString('en')}`)
  }
}
