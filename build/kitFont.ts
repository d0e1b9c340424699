import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import type { Plugin } from 'vite'

/**
 * The UI kit's stylesheet carries its icon font within it, which more than doubles its weight, and
 * names a copy on an outside host. The font becomes a file that loads when an icon of the kit shows.
 */
export function kitFont(): Plugin {
  return {
    name: 'kit-font',
    enforce: 'pre',
    transform(code, id) {
      if (!id.includes('vant/lib/index.css')) return undefined
      const font = /url\(data:font\/woff2[^,]*,([^)]+)\)/.exec(code)
      if (!font) return undefined
      const file = resolve('node_modules/.cache/kit/icons.woff2')
      mkdirSync(dirname(file), { recursive: true })
      writeFileSync(file, Buffer.from(font[1]!, 'base64'))
      return {
        code: code.replace(/src:url\(data:font[^)]*\)[^;}]*/, 'src:url(../../.cache/kit/icons.woff2) format("woff2")'),
        map: null,
      }
    },
  }
}
