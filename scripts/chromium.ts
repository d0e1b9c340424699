import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from 'playwright-core'

const under = (folders: (string | undefined)[], files: string[]) =>
  files.flatMap((file) => folders.flatMap((folder) => (folder ? [join(folder, file)] : [])))

/** A Chromium without windows of its own: a phone starts in half the time. */
const lean = 'chromium-headless-shell'

const programs = (process.env.PATH ?? '').split(delimiter)
const places = [
  ...under(programs, [lean]),
  ...under(programs, ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']),
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ...under(
    [process.env.ProgramFiles, process.env['ProgramFiles(x86)'], process.env.LOCALAPPDATA],
    ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'],
  ),
]
const find = () => process.env.CHROME_PATH || places.find((place) => existsSync(place))

const packages = [lean, 'fonts-noto-cjk']
const root = process.getuid?.() === 0

/** Without a font for them, Chinese texts are rows of boxes and take another width. */
const hasFont = () => spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).stdout?.trim() !== ''

/** The lean one, or any where there is none: Ubuntu has no such package, and would be asked for it at each start. */
function hasBrowser() {
  const found = find()
  if (!found || process.env.CHROME_PATH || found.endsWith(lean)) return Boolean(found)
  return spawnSync('apt-cache', ['show', lean]).status !== 0
}

/** Path of a Chrome or Chromium. On Debian, root gets it installed; others are told what to install. */
export function findChromium(): string {
  const debian = existsSync('/etc/debian_version')
  if (debian && root && !(hasBrowser() && hasFont())) {
    console.info('Installing Chromium and a Chinese font …')
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    const run = (...words: string[]) => spawnSync('apt-get', words, { stdio: ['ignore', 'ignore', 'inherit'], env })
    run('update')
    // One by one: where one can't be had, what is there will do.
    for (const name of packages) run('install', '-y', '--no-install-recommends', name)
  }
  const found = find()
  if (found) return found
  const how = `${debian ? `sudo apt-get install ${packages.join(' ')}, or ` : ''}install Google Chrome`
  throw new Error(`No Chrome or Chromium found: ${how}, or name its path in CHROME_PATH.`)
}

export const launch = (executablePath = findChromium()) =>
  chromium.launch({
    executablePath,
    // Chromium refuses to sandbox root.
    chromiumSandbox: !root,
    args: [
      // It would talk to hosts of its own.
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--no-first-run',
    ],
  })
