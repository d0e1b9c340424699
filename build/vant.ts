import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import type { Plugin } from 'vite'

/**
 * The parts of the UI kit that the app uses. Their styles come with the first load, since ours lie over them; those of
 * the whole kit would weigh twice as much.
 */
const parts = [
  'action-sheet',
  'calendar',
  'cell-group',
  'count-down',
  'date-picker',
  'dialog',
  'divider',
  'field',
  'image-preview',
  'loading',
  'notice-bar',
  'notify',
  'overlay',
  'picker',
  'picker-group',
  'popup',
  'rate',
  'search',
  'swipe',
  'swipe-cell',
  'swipe-item',
  'switch',
  'time-picker',
  'toast',
]

/** For templates: `<van-popup>` is the kit's `Popup`. */
export function resolveVantComponent(tag: string) {
  if (!tag.startsWith('Van')) return undefined
  const name = tag.slice(3)
  const file = name.replace(/\B[A-Z]/g, (letter) => `-${letter}`).toLowerCase()
  if (!parts.includes(file)) throw new Error(`<van-${file}> has no styles yet: add it to the parts in build/kit.ts`)
  return { name, from: 'vant' }
}

const folder = resolve('node_modules/vant/es')

function styles() {
  const files = new Set<string>()
  for (const part of parts) {
    const list = `${folder}/${part}/style/index.mjs`
    for (const [, file] of readFileSync(list, 'utf8').matchAll(/import "(.+?)"/g))
      files.add(resolve(dirname(list), file!))
  }
  return [...files].map((file) => readFileSync(file, 'utf8')).join('\n')
}

/** `import 'virtual:kit.css'`: the styles of those parts. */
export function vantStyles(): Plugin {
  return {
    name: 'kit',
    resolveId: (id) => (id === 'virtual:kit.css' ? `\0${id}` : undefined),
    load(id) {
      if (id !== '\0virtual:kit.css') return undefined
      // The icon font stands within them, and names a copy on an outside host. It becomes a file of its own, which
      // loads when an icon of the kit shows.
      const css = styles()
      const font = /url\(data:font\/woff2[^,]*,([^)]+)\)/.exec(css)!
      const file = resolve('node_modules/.cache/kit/icons.woff2')
      mkdirSync(dirname(file), { recursive: true })
      writeFileSync(file, Buffer.from(font[1]!, 'base64'))
      // Windows parts folders with "\", which styles would leave out.
      const address = file.replaceAll('\\', '/')
      return css.replace(/src:\s*url\(data:font[^)]*\)[^;}]*/, () => `src:url("${address}") format("woff2")`)
    },
  }
}
