import { randomUUID } from 'node:crypto'
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'

const resolvePackageFile = createRequire(import.meta.url).resolve
const cacheFolder = join(dirname(resolvePackageFile('vite/package.json')), '../.cache/drawings')

/**
 * Returns the SVG content of an emoji from the Fluent emoji set, or undefined if the set has no emoji with this name.
 * Caches each emoji in a small file, because the file with the whole set is 100 MB in size.
 */
export function findEmojiSvg(name: string): string | undefined {
  const isValidName = /^[a-z0-9-]+$/.test(name)
  if (!isValidName) return undefined
  const cacheFile = join(cacheFolder, `${name}.txt`)
  try {
    return readFileSync(cacheFile, 'utf8')
  } catch {
    const svg = findSvgInEmojiSet(name)
    if (svg) writeCacheFile(cacheFile, svg)
    return svg
  }
}

/** Writes a file in one step, so that other processes never read a partial file. */
function writeCacheFile(path: string, content: string) {
  mkdirSync(cacheFolder, { recursive: true })
  const temporaryPath = `${path}.${randomUUID()}`
  writeFileSync(temporaryPath, content)
  try {
    renameSync(temporaryPath, path)
  } catch {
    // Another process has already written this file and is reading it. Windows doesn't replace files that are in use.
    rmSync(temporaryPath)
  }
}

let emojiSet: Buffer | undefined
let emojiSetTimeout: NodeJS.Timeout | undefined

/**
 * Finds an emoji's SVG content by searching the text of the emoji set, instead of parsing the whole file. Keeps the
 * text in memory until there has been no search for 5 seconds.
 */
function findSvgInEmojiSet(name: string): string | undefined {
  emojiSet ??= readFileSync(resolvePackageFile('@iconify-json/fluent-emoji/icons.json'))
  clearTimeout(emojiSetTimeout)
  emojiSetTimeout = setTimeout(() => (emojiSet = undefined), 5000)
  emojiSetTimeout.unref()

  // In the file, the name of each emoji is followed by its SVG content as a JSON string.
  const textBeforeSvg = `"${name}": {\n\t\t\t"body": `
  const entryStart = emojiSet.indexOf(textBeforeSvg)
  if (entryStart < 0) return undefined
  const svgStart = entryStart + textBeforeSvg.length
  const svgEnd = emojiSet.indexOf('\n', svgStart)
  const svgJson = emojiSet.toString('utf8', svgStart, svgEnd).replace(/,$/, '')
  return JSON.parse(svgJson) as string
}

type IconSet = Record<string, { body: string }>
let lineIcons: IconSet | undefined

function readLineIcons() {
  const json = readFileSync(resolvePackageFile('@iconify-json/ph/icons.json'), 'utf8')
  const { icons } = JSON.parse(json) as { icons: IconSet }
  return icons
}

/** Returns the SVG content of a line icon from the Phosphor set. The icon inherits the colour of its parent element. */
export function findLineIconSvg(name: string): string | undefined {
  lineIcons ??= readLineIcons()
  return lineIcons[name]?.body
}
