import { randomUUID } from 'node:crypto'
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'

const find = createRequire(import.meta.url).resolve
const cache = join(dirname(find('vite/package.json')), '../.cache/drawings')

let file: Buffer | undefined
let forget: NodeJS.Timeout | undefined

/**
 * A drawing of the Fluent emoji set. Its file weighs 100 MB, so it is searched as it stands instead
 * of parsed, left again soon, and what was found is kept on disk.
 */
export function drawing(name: string): string | undefined {
  if (!/^[a-z0-9-]+$/.test(name)) return undefined
  const kept = join(cache, `${name}.txt`)
  try {
    return readFileSync(kept, 'utf8')
  } catch {
    const body = search(name)
    if (body) {
      mkdirSync(cache, { recursive: true })
      // Other processes may read it at this moment, so it is there whole or not at all.
      const begun = `${kept}.${randomUUID()}`
      writeFileSync(begun, body)
      try {
        renameSync(begun, kept)
      } catch {
        // Another process was first, and on Windows nobody replaces what is just being read.
        rmSync(begun)
      }
    }
    return body
  }
}

function search(name: string): string | undefined {
  file ??= readFileSync(find('@iconify-json/fluent-emoji/icons.json'))
  clearTimeout(forget)
  forget = setTimeout(() => (file = undefined), 5000)
  forget.unref()
  const start = `"${name}": {\n\t\t\t"body": `
  const at = file.indexOf(start)
  if (at < 0) return undefined
  const from = at + start.length
  // The text ends with its line.
  return JSON.parse(file.toString('utf8', from, file.indexOf('\n', from)).replace(/,$/, '')) as string
}

let lines: Record<string, { body: string }> | undefined

/** A line icon of the Phosphor set, in the colour of the text around it. */
export function lineIcon(name: string): string | undefined {
  lines ??= (JSON.parse(readFileSync(find('@iconify-json/ph/icons.json'), 'utf8')) as { icons: typeof lines }).icons
  return lines?.[name]?.body
}
