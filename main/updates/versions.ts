import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { applicationFolder } from '../config.ts'
import { applicationFolderPath, makeFolder, removeFolder } from '../storage/index.ts'

export const versionPattern = /^\d{1,9}\.\d{1,9}\.\d{1,9}$/

const { version: thisVersion } = JSON.parse(readFileSync(join(applicationFolder, 'package.json'), 'utf8'))

/** As the starter compares them. */
const order = new Intl.Collator('en', { numeric: true }).compare

export const isNewer = (version: string): boolean => order(version, thisVersion) > 0

const versionsFolder = () => join(applicationFolderPath(), 'versions')

/** Where the starter looks for a version. */
export const folderOf = (version: string): string => join(versionsFolder(), version)

const markOf = (version: string) => `${folderOf(version)}.failed`

export const hasFailed = (version: string): boolean => existsSync(markOf(version))

/**
 * Removes every version but this one. The starter runs the newest that starts, so one that is newer than this did not:
 * those are given back, and marked as failed so that they are never fetched again.
 */
export async function tidyVersions(): Promise<string[]> {
  makeFolder(versionsFolder())
  const others = readdirSync(versionsFolder()).filter(name => versionPattern.test(name) && name !== thisVersion)
  const failed = others.filter(isNewer)
  for (const version of failed) makeFolder(markOf(version))
  for (const version of others) {
    await removeFolder(folderOf(version)).catch(error => console.error(`❌ Versão ${version} não removida:`, error))
  }
  return failed
}
