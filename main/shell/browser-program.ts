import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { config } from '../config.ts'
import { homeFolder } from '../storage/index.ts'

/** Whether this computer has a screen that a window can open on. */
export function hasScreen(): boolean {
  const { env, platform } = process
  if (config.PEXARO_BROWSER === 'none') return false
  return platform === 'win32' || platform === 'darwin' || Boolean(env.DISPLAY || env.WAYLAND_DISPLAY)
}

/** A browser that can show a page as a window of its own: the one that the installation names, else the first found. */
export function findBrowser(): string | undefined {
  if (config.PEXARO_BROWSER && config.PEXARO_BROWSER !== 'none') return config.PEXARO_BROWSER
  const { folders, programs } = places()
  return programs.flatMap(program => folders.map(folder => join(folder, program))).find(path => existsSync(path))
}

function places(): { folders: string[]; programs: string[] } {
  const { env, platform } = process
  if (platform === 'win32') {
    return {
      folders: [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].filter(folder => folder !== undefined),
      programs: [
        'Microsoft\\Edge\\Application\\msedge.exe',
        'Google\\Chrome\\Application\\chrome.exe',
        'Chromium\\Application\\chrome.exe',
        'BraveSoftware\\Brave-Browser\\Application\\brave.exe',
      ],
    }
  }
  if (platform === 'darwin') {
    return {
      folders: ['/Applications', join(homeFolder(), 'Applications')],
      programs: ['Microsoft Edge', 'Google Chrome', 'Chromium', 'Brave Browser'].map(
        name => `${name}.app/Contents/MacOS/${name}`,
      ),
    }
  }
  return {
    folders: (env.PATH ?? '').split(delimiter),
    programs: ['microsoft-edge', 'google-chrome', 'chromium', 'chromium-browser', 'brave-browser'],
  }
}
