import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import type { Plugin } from 'vite'

/**
 * The Vant components that the app uses. Their styles load when the app starts, because the app's own styles override
 * them and therefore have to load later. The styles of all Vant components would be twice as large.
 */
const vantComponents = [
  'action-sheet',
  'calendar',
  'cell-group',
  'count-down',
  'date-picker',
  'dialog',
  'divider',
  'field',
  'icon',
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

/** Lets templates use Vant's components without an import: `<van-popup>` is Vant's `Popup`. */
export function resolveVantComponent(tag: string) {
  if (!tag.startsWith('Van')) return undefined
  const name = tag.slice('Van'.length)
  const kebabCaseName = name.replace(/\B[A-Z]/g, (letter) => `-${letter}`).toLowerCase()
  if (!vantComponents.includes(kebabCaseName)) {
    throw new Error(
      `The styles of <van-${kebabCaseName}> are missing. Add '${kebabCaseName}' to \`vantComponents\` in build/vant.ts.`,
    )
  }
  return { name, from: 'vant' }
}

/** Returns the paths of the stylesheets of `vantComponents`, including those of components that they use. */
function findVantStylesheets() {
  const stylesheets = new Set<string>()
  for (const component of vantComponents) {
    const styleModule = resolve(`node_modules/vant/es/${component}/style/index.mjs`)
    const imports = readFileSync(styleModule, 'utf8').matchAll(/import "(.+?)"/g)
    for (const [, file] of imports) stylesheets.add(resolve(dirname(styleModule), file!))
  }
  // Dialogs only need the action bar for round buttons, which the app doesn't use.
  return [...stylesheets].filter((file) => !file.includes('action-bar'))
}

/** Returns the content of all files with this extension in a folder and its subfolders. */
function readFiles(folder: string, extension: string) {
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith(extension))
  return files.map((file) => readFileSync(`${folder}/${file}`, 'utf8')).join('\n')
}

/**
 * Removes the icons that the app never shows. Keeps the icons that Vant's components show themselves, and those in
 * attributes such as `left-icon="phone-o"`.
 */
function removeUnusedIcons(css: string, stylesheets: string[]) {
  const componentCode = stylesheets.map((file) => readFiles(dirname(file), '.mjs')).join('\n')
  const iconAttributes = readFiles('src', '.vue')
    .match(/\bicon="[^"]+"/g)!
    .join('\n')
  const isUsed = (icon: string) => new RegExp(`["']${icon}["']`).test(componentCode + iconAttributes)
  return css.replace(/\.van-icon-([\w-]+):before\{[^}]*\}/g, (rule, icon: string) => (isUsed(icon) ? rule : ''))
}

/**
 * Moves Vant's icon font from the styles to a separate file. Browsers then only load the font if they show one of its
 * icons. Also removes the URL of a copy of the font on another server.
 */
function extractIconFont(css: string) {
  const [, fontData] = /url\(data:font\/woff2[^,]*,([^)]+)\)/.exec(css)!
  const fontFile = resolve('node_modules/.cache/vant/icons.woff2')
  mkdirSync(dirname(fontFile), { recursive: true })
  writeFileSync(fontFile, Buffer.from(fontData!, 'base64'))

  // Windows paths contain backslashes, which have a special meaning in CSS.
  const fontUrl = fontFile.replaceAll('\\', '/')
  return css.replace(/src:\s*url\(data:font[^)]*\)[^;}]*/, () => `src:url("${fontUrl}") format("woff2")`)
}

/** Provides the styles of all Vant components that the app uses as `virtual:kit.css`. */
export function vantStylesPlugin(): Plugin {
  const moduleId = 'virtual:kit.css'
  return {
    name: 'vant-styles',
    resolveId: (id) => (id === moduleId ? `\0${moduleId}` : undefined),
    load(id) {
      if (id !== `\0${moduleId}`) return undefined
      const stylesheets = findVantStylesheets()
      const css = stylesheets.map((file) => readFileSync(file, 'utf8')).join('\n')
      return extractIconFont(removeUnusedIcons(css, stylesheets))
    },
  }
}
