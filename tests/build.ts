import { readFileSync, writeFileSync } from 'node:fs'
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

/** Builds the app for all tests, and a second time with `Probe.vue` instead of the pages. */
export default async function ({ provide }: TestProject) {
  provide('chromium', findChromium())
  provide('built', buildFolder)
  const previousNodeEnv = process.env.NODE_ENV
  process.env.NODE_ENV = 'production'
  process.env.VITE_WECHAT_APP = 'wx0000000000000000'
  const buildApp = (outDir: string, options: InlineConfig) =>
    build({
      logLevel: 'error',
      // Ignore the settings in `.env.production.local`, which would make the tests use the real servers.
      mode: 'town',
      ...options,
      // Without minification, error messages contain the same names after every build.
      build: { outDir, emptyOutDir: true, reportCompressedSize: false, minify: false },
    })
  await buildApp(buildFolder, { plugins: [exposePersistedForms] })
  // Some tests import the built files in Node, which has to treat them as ES modules.
  writeFileSync(`${buildFolder}/package.json`, '{ "type": "module" }')
  await buildApp(`${buildFolder}/runtime`, { base: '/runtime/', plugins: [replacePagesWithProbes] })
  process.env.NODE_ENV = previousNodeEnv
}
