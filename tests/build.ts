import { writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { build, type InlineConfig, type Plugin } from 'vite'
import type { TestProject } from 'vitest/node'
import { findChromium } from '../scripts/chromium.ts'

declare module 'vitest' {
  interface ProvidedContext {
    chromium: string
    built: string
  }
}

const built = resolve('node_modules/.cache/tests')

/** Puts the same probe into every page: what the runtime does shows without the pages' own doings. */
const probes: Plugin = {
  name: 'probes',
  enforce: 'pre',
  load: (id) =>
    /\/src\/pages\/.*\.vue$/.test(id)
      ? `<script setup>import Probe from '/tests/runtime/Probe.vue'</script><template><Probe /></template>`
      : undefined,
}

/**
 * Shows the tests what lasts, and whole: the app itself writes down only what its user has changed. Nothing else in it is
 * another than what is shipped.
 */
const lasting: Plugin = {
  name: 'lasting',
  transform: (code, id) =>
    id.endsWith('/src/runtime/persist.ts')
      ? `${code}
globalThis.lasting = {
  tellAll: getPersistedState,
  takeAll: restorePersistedState,
  whole: () => [...persistedForms].map(([name, { target }]) => [name, isRef(target) ? { value: target.value } : { ...target }]),
}`
      : undefined,
}

/** Builds the app once for all tests, and beside it the one with probes. */
export default async function ({ provide }: TestProject) {
  provide('chromium', findChromium())
  provide('built', built)
  const mode = process.env.NODE_ENV
  process.env.NODE_ENV = 'production'
  process.env.VITE_WECHAT_APP = 'wx0000000000000000'
  const pack = (outDir: string, more: InlineConfig = {}) =>
    build({
      logLevel: 'error',
      // Whoever has set real servers for the phone still tests with the local one.
      mode: 'town',
      ...more,
      // With its own names in it, an error says the same after each build.
      build: { outDir, emptyOutDir: true, reportCompressedSize: false, minify: false },
    })
  await pack(built, { plugins: [lasting] })
  // Node runs its files, too.
  writeFileSync(`${built}/package.json`, '{ "type": "module" }')
  await pack(`${built}/runtime`, { base: '/runtime/', plugins: [probes] })
  process.env.NODE_ENV = mode
}
