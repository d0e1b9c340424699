import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Plugin } from 'vite'

const prefix = 'virtual:icon/'

/**
 * Line icons by class: `<i class="i i-cow" />`. Each icon that a file names comes along as one line
 * of CSS, so only what is used is loaded. The names are those of the Phosphor set.
 */
export function icons(): Plugin {
  const file = createRequire(import.meta.url).resolve('@iconify-json/ph/icons.json')
  const { icons: set } = JSON.parse(readFileSync(file, 'utf8')) as { icons: Record<string, { body: string }> }
  return {
    name: 'icons',
    enforce: 'pre',
    resolveId: (id) => (id.startsWith(prefix) ? `\0${id}` : undefined),
    load(id) {
      if (!id.startsWith(`\0${prefix}`)) return undefined
      const name = id.slice(prefix.length + 1, -'.css'.length)
      const body = set[name]!.body.replaceAll('"', "'").replaceAll('currentColor', '#000')
      const svg = encodeURIComponent(`<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 256 256'>${body}</svg>`)
      return `.i-${name}{--i:url("data:image/svg+xml,${svg}")}`
    },
    transform(code, id) {
      if (!/\/src\/.*\.(vue|ts)$/.test(id)) return undefined
      const names = new Set([...code.matchAll(/\bi-([a-z][a-z0-9-]*)/g)].map((match) => match[1]!))
      const used = [...names].filter((name) => name in set)
      const unknown = /\bi i-([a-z][a-z0-9-]*)(?=['"`\s])/g
      for (const [, name] of code.matchAll(unknown)) if (!(name! in set)) this.error(`no icon is called ${name}`)
      if (!used.length) return undefined
      const imports = used.map((name) => `import '${prefix}${name}.css'`).join('\n')
      if (!id.endsWith('.vue')) return { code: `${imports}\n${code}`, map: null }
      return { code: code.replace(/<script setup[^>]*>/, (tag) => `${tag}\n${imports}`), map: null }
    },
  }
}
