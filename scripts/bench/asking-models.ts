// Has a customer write to a shop with everything on, and reports what the models of its engine get.
import type { AiEngine } from '../../shared/settings.ts'
import { createWorld } from '../../simulator/index.ts'
import { everythingOn, modelCosts } from './model-costs.ts'

const world = await createWorld({ settings: everythingOn(process.argv[2] as AiEngine) })
process.send!(await modelCosts(world))
await world.ends()
process.exit()
