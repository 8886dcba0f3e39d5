import { stage } from './stage.ts'
import { systemsNamed } from './systems.ts'

for (const system of systemsNamed(process.argv.slice(2))) console.log(stage(system))
