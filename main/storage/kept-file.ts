import { existsSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import * as v from 'valibot'
import { readJson, writeJson } from './json.ts'
import { applicationFolderPath } from './paths.ts'

/** A file of the application's own, in which it keeps what belongs to no single account. */
export function keptFile<T>(name: string, form: v.GenericSchema<T>) {
  const path = () => join(applicationFolderPath(), name)
  return {
    /** Nothing where there is no file, or none that can be read. */
    read(): T | undefined {
      if (!existsSync(path())) return undefined
      try {
        return v.parse(form, readJson(path()))
      } catch (error) {
        console.error(`❌ ${path()} não pôde ser lido:`, error)
        return undefined
      }
    },
    write: (value: T): void => writeJson(path(), value),
    remove: (): void => rmSync(path(), { force: true }),
  }
}
