import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Plugin } from 'vite'

const modulePrefix = 'virtual:icon/'
/** By convention, the resolved id of a module without a file begins with a null character. */
const resolvedPrefix = `\0${modulePrefix}`

/** Returns a CSS rule that provides an icon to elements with the class `i-<name>`. */
function createIconCss(name: string, svgContent: string) {
  const content = svgContent.replaceAll('"', "'").replaceAll('currentColor', '#000')
  const svg = `<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 256 256'>${content}</svg>`
  return `.i-${name}{--i:url("data:image/svg+xml,${encodeURIComponent(svg)}")}`
}

/**
 * Provides the icons of the Phosphor set as CSS classes: `<i class="i i-cow" />`. If a source file contains the class
 * name of an icon, the plugin adds an import of the icon's CSS. The app therefore contains only the icons that it uses.
 */
export function iconsPlugin(): Plugin {
  const iconSetPath = createRequire(import.meta.url).resolve('@iconify-json/ph/icons.json')
  const { icons } = JSON.parse(readFileSync(iconSetPath, 'utf8')) as { icons: Record<string, { body: string }> }

  return {
    name: 'icons',
    enforce: 'pre',
    resolveId: (id) => (id.startsWith(modulePrefix) ? `\0${id}` : undefined),
    load(id) {
      if (!id.startsWith(resolvedPrefix)) return undefined
      const name = id.slice(resolvedPrefix.length, -'.css'.length)
      return createIconCss(name, icons[name]!.body)
    },
    transform(code, id) {
      if (!/\/src\/.*\.(vue|ts)$/.test(id)) return undefined

      // Only report an unknown name if it follows the class `i`. Other text in the code can also begin with "i-".
      for (const [, name] of code.matchAll(/\bi i-([a-z][a-z0-9-]*)(?=['"`\s])/g)) {
        if (!(name! in icons)) {
          this.error(`There is no icon "${name}". Choose a name from node_modules/@iconify-json/ph/icons.json.`)
        }
      }

      const possibleNames = new Set([...code.matchAll(/\bi-([a-z][a-z0-9-]*)/g)].map(([, name]) => name!))
      const usedNames = [...possibleNames].filter((name) => name in icons)
      if (!usedNames.length) return undefined
      const imports = usedNames.map((name) => `import '${modulePrefix}${name}.css'`).join('\n')
      const codeWithImports = id.endsWith('.vue')
        ? code.replace(/<script setup[^>]*>/, (tag) => `${tag}\n${imports}`)
        : `${imports}\n${code}`
      return { code: codeWithImports, map: null }
    },
  }
}
