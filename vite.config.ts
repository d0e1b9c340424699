/*
 * Configures how Vite serves, builds and previews the app. Source files pass through the plugins
 * in the order of the list, unless a plugin asks for another place, so moving one can change what
 * the next receives. Sizes in rpx are converted in two places: by a node transform in templates,
 * and by a PostCSS plugin in stylesheets. The unit tests extend this configuration, so a change
 * here affects them as well.
 */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import { addTabindex } from './build/addTabindex.ts'
import {
  createStartChunkNamer,
  findAreaChunkName,
  findPageListChunkName,
  findSharedCodeChunkName,
  findSharedStylesChunkName,
} from './build/chunks.ts'
import { compactPageListPlugin } from './build/compactPageListPlugin.ts'
import { contentSecurityPolicyPlugin } from './build/contentSecurityPolicy.ts'
import { iconsPlugin } from './build/iconsPlugin.ts'
import { legacyCssPlugin } from './build/legacyCssPlugin.ts'
import { prefetchPlugin } from './build/prefetchPlugin.ts'
import { preloadStylesPlugin } from './build/preloadStylesPlugin.ts'
import { removeHtmlCommentsPlugin } from './build/removeHtmlCommentsPlugin.ts'
import { reportMissingSettingsPlugin } from './build/reportMissingSettingsPlugin.ts'
import { convertRpxInTemplate, rpxPlugin } from './build/rpx.ts'
import { shareLinkPagePlugin } from './build/shareLinkPagePlugin.ts'
import { resolveVantComponent, vantStylesPlugin } from './build/vant.ts'
import { createLocalServerPlugin } from './server/plugin.ts'

/**
 * Templates import Vue's helpers from `@/common/templateRuntime`, so that module has to export
 * every helper that a compiled template uses. Among the chunk groups, the one with the highest
 * priority takes a module first, and at equal priority the earlier one does. Groups without a
 * priority have 0. For example, a module that two entries share is too rare for `core`, which
 * needs three, but can still go to `area`, which needs two. `area` doesn't pull in the
 * dependencies of its modules.
 */
export default defineConfig(({ command }) => ({
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  plugins: [
    iconsPlugin(),
    vantStylesPlugin(),
    prefetchPlugin(),
    vue({
      // Neither the app nor Vant uses the Options API. Without it, Vue is noticeably smaller.
      features: { optionsAPI: false },
      template: {
        compilerOptions: {
          nodeTransforms: [convertRpxInTemplate, addTabindex],
          runtimeModuleName: '@/common/templateRuntime',
        },
      },
    }),
    components({
      dirs: ['src/components'],
      globsExclude: ['**/*.example.vue'],
      // Only the development server writes this list. A build could otherwise replace it during a type check.
      dts: command === 'serve' && 'src/components.d.ts',
      resolvers: [resolveVantComponent],
    }),
    legacyCssPlugin(),
    compactPageListPlugin(),
    preloadStylesPlugin(),
    removeHtmlCommentsPlugin(),
    contentSecurityPolicyPlugin(),
    shareLinkPagePlugin(),
    createLocalServerPlugin(),
    reportMissingSettingsPlugin(),
  ],
  css: { postcss: { plugins: [rpxPlugin()] } },
  optimizeDeps: { include: ['vant', 'vue', 'pinia'] },
  build: {
    target: ['chrome74', 'safari15'],
    chunkSizeWarningLimit: 2000,
    license: { fileName: 'licenses/code.md' },
    modulePreload: { polyfill: false },
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            { name: createStartChunkNamer(), debugName: 'first', priority: 2 },
            { name: findPageListChunkName, debugName: 'every-page', priority: 1 },
            { name: findSharedStylesChunkName, debugName: 'looks', priority: 1 },
            { name: findSharedCodeChunkName, debugName: 'core', minShareCount: 3 },
            // Capacitor has a chunk of its own, because only the phone app needs to load it.
            { name: 'capacitor', test: /@capacitor.core/ },
            { name: findAreaChunkName, debugName: 'area', minShareCount: 2, includeDependenciesRecursively: false },
          ],
        },
      },
    },
  },
  server: { port: 5173 },
  preview: { port: 5173 },
}))
