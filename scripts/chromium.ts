import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from 'playwright-core'

/** A version of Chromium that can't show windows. It starts twice as fast as the normal version. */
const headlessChromium = 'chromium-headless-shell'

/** Returns the path that each file would have in each folder. Skips folders that this operating system doesn't have. */
function combinePaths(folders: (string | undefined)[], files: string[]) {
  const knownFolders = folders.filter((folder): folder is string => Boolean(folder))
  return files.flatMap((file) => knownFolders.map((folder) => join(folder, file)))
}

const programFolders = (process.env.PATH ?? '').split(delimiter)
const windowsFolders = [process.env.ProgramFiles, process.env['ProgramFiles(x86)'], process.env.LOCALAPPDATA]
/** The paths where Chrome or Chromium may be installed, with the preferred ones first. */
const possiblePaths = [
  ...combinePaths(programFolders, [headlessChromium]),
  ...combinePaths(programFolders, ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']),
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ...combinePaths(windowsFolders, ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe']),
]
const findInstalledBrowser = () => process.env.CHROME_PATH || possiblePaths.find((path) => existsSync(path))

const debianPackages = [headlessChromium, 'fonts-noto-cjk']
const isRoot = process.getuid?.() === 0

/** Without a Chinese font, all characters look like boxes and have the wrong width. */
const hasChineseFont = () => spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).stdout?.trim() !== ''

/** Returns whether the installed browser is the fastest one that this system offers. */
function hasBestBrowser() {
  const browserPath = findInstalledBrowser()
  if (!browserPath) return false
  if (process.env.CHROME_PATH || browserPath.endsWith(headlessChromium)) return true
  // Ubuntu doesn't offer the headless version, so accept any browser there.
  const isHeadlessChromiumAvailable = spawnSync('apt-cache', ['show', headlessChromium]).status === 0
  return !isHeadlessChromiumAvailable
}

function installDebianPackages() {
  console.info('Installing Chromium and a Chinese font …')
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  const runAptGet = (...args: string[]) => spawnSync('apt-get', args, { stdio: ['ignore', 'ignore', 'inherit'], env })
  runAptGet('update')
  // Install the packages separately. If one isn't available, the other is still installed.
  for (const name of debianPackages) runAptGet('install', '-y', '--no-install-recommends', name)
}

/**
 * Returns the path of an installed Chrome or Chromium. Installs Chromium if necessary, but only for root on Debian.
 * Otherwise, throws an error that says what to install.
 */
export function findChromium(): string {
  const isDebian = existsSync('/etc/debian_version')
  if (isDebian && isRoot && !(hasBestBrowser() && hasChineseFont())) installDebianPackages()

  const browserPath = findInstalledBrowser()
  if (browserPath) return browserPath
  const aptCommand = isDebian ? `Run "sudo apt-get install ${debianPackages.join(' ')}", or install` : 'Install'
  throw new Error(
    `Can't find Chrome or Chromium. ${aptCommand} Google Chrome. If one of them is already installed, set the ` +
      'environment variable CHROME_PATH to the path of its program file.',
  )
}

/** Starts Chromium without a visible window. */
export const launchChromium = (executablePath = findChromium()) =>
  chromium.launch({
    executablePath,
    // The root user can't start Chromium with its sandbox.
    chromiumSandbox: !isRoot,
    // Prevent Chromium from sending its own requests to the internet.
    args: [
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--no-first-run',
    ],
  })
