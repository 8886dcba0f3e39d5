import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { applicationFolder } from '../config.ts'
import { applicationFolderPath, makeFolder, removeFolder } from '../storage/index.ts'

export const versionPattern = /^\d{1,9}\.\d{1,9}\.\d{1,9}$/

const { version: thisVersion } = JSON.parse(readFileSync(join(applicationFolder, 'package.json'), 'utf8'))

/** The order of versions, as the starter compares them. */
const order = new Intl.Collator('en', { numeric: true }).compare

export const isNewer = (version: string): boolean => order(version, thisVersion) > 0

const versionsFolder = () => join(applicationFolderPath(), 'versions')

/** The folder in which the starter looks for a version. */
export const folderOf = (version: string): string => join(versionsFolder(), version)

const markOf = (version: string) => `${folderOf(version)}.failed`

export const hasFailed = (version: string): boolean => existsSync(markOf(version))

/** What an update has left beside this version. */
const otherVersions = () =>
  readdirSync(versionsFolder()).filter(name => versionPattern.test(name) && name !== thisVersion)

/**
 * Removes the versions that did not work, marks them so that they are never fetched again, and gives them back: the
 * starter runs the newest one that works, so all that are newer than this one have failed.
 */
export async function removeFailed(): Promise<string[]> {
  makeFolder(versionsFolder())
  const failed = otherVersions().filter(isNewer)
  for (const version of failed) makeFolder(markOf(version))
  await remove(failed)
  return failed
}

/** Removes the versions that this one has followed. */
export const removeFormer = (): Promise<void> => remove(otherVersions().filter(version => !isNewer(version)))

async function remove(versions: string[]): Promise<void> {
  for (const version of versions) {
    await removeFolder(folderOf(version)).catch(error => console.error(`❌ Versão ${version} não removida:`, error))
  }
}
