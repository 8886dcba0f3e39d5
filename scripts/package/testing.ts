import { execFileSync } from 'node:child_process'
import { mkdir, mkdtemp, rm, symlink } from 'node:fs/promises'
import { join } from 'node:path'
import { inject, onTestFinished } from 'vitest'
import { applicationFolder } from '../../main/config.ts'

/** What every Linux has; Node.js is not among it. */
const programs = ['sh', 'dirname', 'readlink', 'mkdir', 'cat', 'rm', 'rmdir']

/** A computer on which nothing but the package is installed. */
export async function createComputer() {
  // The computer lies beside the package, so that its files can be linked, which is faster than to copy them.
  const home = await mkdtemp(join(applicationFolder, 'dist', 'computer-'))
  onTestFinished(() => rm(home, { recursive: true, maxRetries: 5 }))
  const [path, folder] = [join(home, 'programs'), join(home, 'Loja & Cia é')]
  await mkdir(path)
  for (const name of programs)
    await symlink(execFileSync('which', [name], { encoding: 'utf8' }).trim(), join(path, name))
  execFileSync('cp', ['--archive', '--link', inject('package'), folder])
  return { home, folder, env: { HOME: home, PATH: path, PEXARO_BROWSER: 'none' } }
}
