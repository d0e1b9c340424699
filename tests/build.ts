import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { build, type InlineConfig, type Plugin } from 'vite'
import type { TestProject } from 'vitest/node'
import { findChromium } from '../scripts/chromium.ts'

declare module 'vitest' {
  interface ProvidedContext {
    /** Path of the Chromium program. */
    chromium: string
    /** Folder with the built app. */
    built: string
  }
}

const buildFolder = resolve('node_modules/.cache/tests')

/**
 * Replaces the content of every page with `Probe.vue`, which records lifecycle events. So the tests of the page runtime
 * don't depend on what the real pages do. Of a page's window settings, only `pullToRefresh` stays.
 */
const replacePagesWithProbes: Plugin = {
  name: 'replace-pages-with-probes',
  enforce: 'pre',
  load(id) {
    const isPage = /\/src\/pages\/.*\.vue$/.test(id)
    if (!isPage) return undefined
    const pullToRefresh = readFileSync(id, 'utf8').includes('pullToRefresh: true')
    return `
      <script setup>
        import Probe from '/tests/runtime/Probe.vue'
        defineOptions({ window: { pullToRefresh: ${pullToRefresh} } })
      </script>
      <template><Probe /></template>`
  },
}

/**
 * Gives tests access to the app's persisted forms, including the fields that the user hasn't changed. Apart from this,
 * the tested build contains the same code as the released app.
 */
const exposePersistedForms: Plugin = {
  name: 'expose-persisted-forms',
  transform: (code, id) =>
    id.endsWith('/src/runtime/persist.ts')
      ? `${code}
globalThis.persistedState = {
  get: getPersistedState,
  restore: restorePersistedState,
  getAllFields: () =>
    [...persistedForms].map(([name, { target }]) => [name, isRef(target) ? { value: target.value } : { ...target }]),
}`
      : undefined,
}

const builtFolders = ['src', 'public', 'build', 'tests/runtime']
const builtFiles = [
  'tests/build.ts',
  'index.html',
  'vite.config.ts',
  'tsconfig.json',
  'package.json',
  // This file stands for all installed packages, because npm updates it with each installation.
  'node_modules/.package-lock.json',
]

/** Lists all files that the build depends on. */
function listBuildInputs() {
  const filesInFolders = builtFolders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => `${entry.parentPath}/${entry.name}`),
  )
  // Leave out tests and `.d.ts` files, which don't affect the build. `npm run check` rewrites the `.d.ts` files.
  const inputsInFolders = filesInFolders.filter((file) => !/\.(test|d)\.ts$/.test(file))
  const settingsFiles = readdirSync('.').filter((file) => file.startsWith('.env'))
  return [...inputsInFolders, ...settingsFiles, ...builtFiles].toSorted()
}

/**
 * Returns a hash of everything that the build depends on. Compares the contents of files instead of their times, because
 * a file that is edited during the build would look older than the build.
 */
function hashBuildInputs() {
  const hash = createHash('sha256')
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))
  hash.update(JSON.stringify([process.version, settings.toSorted()]))
  for (const file of listBuildInputs()) {
    const content = existsSync(file) ? readFileSync(file) : ''
    // The length separates the content from the name of the next file.
    hash.update(`${file}:${content.length}:`).update(content)
  }
  return hash.digest('hex')
}

/** File with the hash of the build inputs. It only exists after a complete build. */
const hashFile = `${buildFolder}/inputs.sha256`
const readHashOfLastBuild = () => (existsSync(hashFile) ? readFileSync(hashFile, 'utf8') : undefined)

async function buildApp(outDir: string, options: InlineConfig) {
  await build({
    logLevel: 'error',
    // Ignore the settings in `.env.production.local`, which would make the tests use the real servers.
    mode: 'town',
    ...options,
    // Don't minify the code, so that error messages contain the same names after every build.
    build: { outDir, emptyOutDir: true, reportCompressedSize: false, minify: false },
  })
}

/**
 * Builds the app for all tests, and a second time with `Probe.vue` instead of the pages. Reuses the last build if
 * nothing has changed that the build depends on.
 */
export default async function ({ provide }: TestProject) {
  provide('chromium', findChromium())
  provide('built', buildFolder)
  process.env.VITE_WECHAT_APP = 'wx0000000000000000'
  const inputsHash = hashBuildInputs()
  if (readHashOfLastBuild() === inputsHash) return

  const previousNodeEnv = process.env.NODE_ENV
  process.env.NODE_ENV = 'production'
  // This build also deletes the hash of the last build, so that an interrupted build isn't reused.
  await buildApp(buildFolder, { plugins: [exposePersistedForms] })
  // Some tests import the built files in Node, which has to treat them as ES modules.
  writeFileSync(`${buildFolder}/package.json`, '{ "type": "module" }')
  await buildApp(`${buildFolder}/runtime`, { base: '/runtime/', plugins: [replacePagesWithProbes] })
  process.env.NODE_ENV = previousNodeEnv
  // If a file has changed during the build, the next run has to build again, even if the change is undone by then.
  if (hashBuildInputs() === inputsHash) writeFileSync(hashFile, inputsHash)
}
