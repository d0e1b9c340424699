import vue from '@vitejs/plugin-vue'
import { fileURLToPath } from 'node:url'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import { prefetch } from './build/prefetch.ts'
import { sharedCodeChunk, entryChunk, pageListChunk, sharedStylesChunk, areaChunk } from './build/chunks.ts'
import { icons } from './build/icons.ts'
import { addTabindex } from './build/addTabindex.ts'
import { vantStyles, resolveVantComponent } from './build/vant.ts'
import { legacyCss } from './build/legacyCss.ts'
import { reportMissingSettings } from './build/reportMissingSettings.ts'
import { contentSecurityPolicy } from './build/contentSecurityPolicy.ts'
import { compactPageList } from './build/compactPageList.ts'
import { rpx, rpxStyles } from './build/rpx.ts'
import { shareLinkPage } from './build/shareLinkPage.ts'
import { localServer } from './server/plugin.ts'

export default defineConfig(({ command }) => ({
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  plugins: [
    icons(),
    vantStyles(),
    prefetch(),
    vue({
      // Neither the app nor the kit has parts of the older kind, which Vue would carry a good deal of code for.
      features: { optionsAPI: false },
      template: {
        compilerOptions: { nodeTransforms: [rpxStyles, addTabindex], runtimeModuleName: '@/common/templateRuntime' },
      },
    }),
    components({
      dirs: ['src/components'],
      globsExclude: ['**/*.example.vue'],
      // A build would write it while the types are checked.
      dts: command === 'serve' && 'src/components.d.ts',
      resolvers: [resolveVantComponent],
    }),
    legacyCss(),
    compactPageList(),
    contentSecurityPolicy(),
    shareLinkPage(),
    localServer(),
    reportMissingSettings(),
  ],
  css: { postcss: { plugins: [rpx()] } },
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
            { name: entryChunk(), debugName: 'first', priority: 2 },
            { name: pageListChunk, debugName: 'every-page', priority: 1 },
            { name: sharedStylesChunk, debugName: 'looks', priority: 1 },
            // What many pages share comes in few files: on a far network each one costs time, however small.
            { name: sharedCodeChunk, debugName: 'core', minShareCount: 3 },
            // Browsers have no use for what phones need.
            { name: 'capacitor', test: /@capacitor.core/ },
            { name: areaChunk, debugName: 'area', minShareCount: 2, includeDependenciesRecursively: false },
          ],
        },
      },
    },
  },
  server: { port: 5173 },
  preview: { port: 5173 },
}))
