import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { applicationFolder } from '../../main/config.ts'
import { version } from './systems.ts'

/** Makes an application of the folder `Contents` whose `Resources` hold the package. */
export function makeMacApplication(contents: string, cpu: string): void {
  mkdirSync(join(contents, 'MacOS'), { recursive: true })
  writeFileSync(join(contents, 'MacOS', 'Pexaro'), starter, { mode: 0o755 })
  writeFileSync(join(contents, 'Info.plist'), properties(cpu === 'x64' ? 'x86_64' : cpu))
  writeFileSync(join(contents, 'Resources', 'pexaro.icns'), icon())
}

/** Ends at once: a second click opens an application that runs only where nobody is left to be brought to the front. */
const starter = `#!/bin/bash
# In a group of its own, or the system would end it with this one.
set -m
"$(dirname "$0")/../Resources/pexaro" > /dev/null 2>&1 &
`

/**
 * Without a picture in the Dock, since the window is a browser's, and without the translator for Intel's processors.
 */
const properties = (architecture: string) => `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
  <key>CFBundleName</key><string>Pexaro</string>
  <key>CFBundleIdentifier</key><string>pexaro</string>
  <key>CFBundleExecutable</key><string>Pexaro</string>
  <key>CFBundleIconFile</key><string>pexaro</string>
  <key>CFBundlePackageType</key><string>APPL</string>
  <key>CFBundleShortVersionString</key><string>${version}</string>
  <key>CFBundleVersion</key><string>${version}</string>
  <key>LSMinimumSystemVersion</key><string>13.5</string>
  <key>LSArchitecturePriority</key><array><string>${architecture}</string></array>
  <key>LSUIElement</key><true/>
</dict>
</plist>
`

/** An icon file is a list of pictures, each behind its kind and its length; "ic09" is a PNG of 512 pixels. */
function icon(): Buffer {
  const block = (kind: string, content: Buffer) => {
    const head = Buffer.from(`${kind}\0\0\0\0`, 'latin1')
    head.writeUInt32BE(head.length + content.length, 4)
    return Buffer.concat([head, content])
  }
  return block('icns', block('ic09', readFileSync(join(applicationFolder, 'icons', 'pexaro.png'))))
}
