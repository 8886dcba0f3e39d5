import type { TestProject } from 'vitest/node'
import { stage } from './stage.ts'
import { thisSystem } from './systems.ts'

declare module 'vitest' {
  export interface ProvidedContext {
    /** The folder of this system's package that holds `runtime` and `app`. Tests leave it as it is. */
    package: string
  }
}

/** All tests of packages share one: it takes seconds to put it together. */
export default function stageForTests(project: TestProject): void {
  if (process.platform === 'linux') project.provide('package', stage(thisSystem))
}
