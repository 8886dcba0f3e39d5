// Keeps the house in order: imports point one way, and a folder with an index is entered only through it. A room's
// channels are a second door: what the window may ask for is known before the room's work loads.
import { existsSync, globSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'

const order = [
  'main/main.ts',
  'main/channels.ts',
  'main/updates/',
  'main/instances/',
  'main/whatsapp/sessions/',
  'main/bot/router/',
  'main/bot/',
  'main/bot/llm/',
  'main/bot/chat/',
  'main/bot/util/',
  'main/bot/words/',
  'main/whatsapp/client/',
  'main/settings/',
  'main/whatsapp/status.ts',
  'main/files/',
  'main/shell/',
  'main/storage/',
  'main/state.ts',
  'main/config.ts',
  'main/clock.ts',
  'main/timing.ts',
  'main/latest-map.ts',
  'shared/',
]

/** Where the bot's features meet: none of them knows another one's room. */
const meetingRooms = ['chat', 'sending', 'dialogue', 'notices', 'flows', 'llm', 'media', 'numbers', 'util', 'words']

const botRoomOf = (file: string): string | undefined => /^main\/bot\/([^/]+)\//.exec(file)?.[1]

function reachesIntoFeature(file: string, target: string): boolean {
  const [own, other] = [file, target].map(botRoomOf)
  return own !== undefined && other !== undefined && own !== other && !meetingRooms.includes(other)
}

/** How far down a file stands; the longest fitting entry counts. */
function depth(file: string): number {
  const places = order.filter(place => file.startsWith(place)).sort((a, b) => b.length - a.length)
  return places[0] ? order.indexOf(places[0]) : -1
}

/** The door of the innermost room that a file lies in. */
function doorOf(file: string): string | undefined {
  for (let room = dirname(file); room !== '.'; room = dirname(room)) {
    const door = ['index.ts', 'index.tsx'].map(name => join(room, name)).find(existsSync)
    if (door) return door
  }
  return undefined
}

function faultOf(file: string, target: string): string | undefined {
  const door = doorOf(target)
  if (door && ![door, join(dirname(door), 'channels.ts')].includes(target) && !file.startsWith(`${dirname(door)}/`))
    return `does not go through ${door}`
  if (file.startsWith('main/') && depth(file) < 0) return 'comes from a place without an order'
  if (depth(file) >= 0 && depth(target) < depth(file)) return 'points the wrong way'
  if (reachesIntoFeature(file, target)) return "is another feature's own; they meet in the rooms below them"
  if (file.startsWith('window/') && !/^(window\/|shared\/|package\.json$)/.test(target))
    return 'reaches out of the window'
  return undefined
}

const files = globSync('{main,shared,window}/**/*.{ts,tsx}').filter(file => !/(\.test|\/testing)\.tsx?$/.test(file))
const faults = files.flatMap(file => {
  const specifiers = [...readFileSync(file, 'utf8').matchAll(/(?:from|import)\s*\(?\s*'(\.[^']+)'/g)]
  return specifiers.flatMap(([, specifier]) => {
    const target = relative('.', join(dirname(file), specifier!))
    const fault = faultOf(file, target)
    return fault ? [`${file}: the import of ${target} ${fault}`] : []
  })
})
for (const fault of faults) console.error(fault)
if (faults.length > 0) process.exit(1)
