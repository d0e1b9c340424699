import vue from '@vitejs/plugin-vue'
import { fileURLToPath } from 'node:url'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import { early } from './build/early.ts'
import { core, firstLoad, growsWithPages, looks, ofArea } from './build/firstLoad.ts'
import { icons } from './build/icons.ts'
import { reachable } from './build/keys.ts'
import { kit, kitPart } from './build/kit.ts'
import { older } from './build/older.ts'
import { missing } from './build/missing.ts'
import { ownScripts } from './build/ownScripts.ts'
import { pageList } from './build/pageList.ts'
import { rpx, rpxStyles } from './build/rpx.ts'
import { sharedLinks } from './build/sharedLinks.ts'
import { localServer } from './server/plugin.ts'

export default defineConfig(({ command }) => ({
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  plugins: [
    icons(),
    kit(),
    early(),
    vue({
      // Neither the app nor the kit has parts of the older kind, which Vue would carry a good deal of code for.
      features: { optionsAPI: false },
      template: { compilerOptions: { nodeTransforms: [rpxStyles, reachable], runtimeModuleName: '@/common/drawn' } },
    }),
    components({
      dirs: ['src/components'],
      globsExclude: ['**/*.example.vue'],
      // A build would write it while the types are checked.
      dts: command === 'serve' && 'src/components.d.ts',
      resolvers: [kitPart],
    }),
    older(),
    pageList(),
    ownScripts(),
    sharedLinks(),
    localServer(),
    missing(),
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
            { name: firstLoad(), debugName: 'first', priority: 2 },
            { name: growsWithPages, debugName: 'every-page', priority: 1 },
            { name: looks, debugName: 'looks', priority: 1 },
            // What many pages share comes in few files: on a far network each one costs time, however small.
            { name: core, debugName: 'core', minShareCount: 3 },
            // Browsers have no use for what phones need.
            { name: 'capacitor', test: /@capacitor.core/ },
            { name: ofArea, debugName: 'area', minShareCount: 2, includeDependenciesRecursively: false },
          ],
        },
      },
    },
  },
  server: { port: 5173 },
  preview: { port: 5173 },
}))
