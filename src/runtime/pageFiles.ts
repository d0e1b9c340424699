import type { Component } from 'vue'
import './focus'

export { isPage } from './pages'

/**
 * Functions that load the code of each page, keyed by file name. This list is larger than the home tab's code, so it
 * has its own file, which loads after the app has started. The home tab isn't in the list, because it's part of the
 * app's initial bundle.
 */
export const pageFiles = {
  ...import.meta.glob<{ default: Component }>(['/src/pages/**/*.vue', '!/src/pages/tabBar/index/index.vue']),
  ...(import.meta.env.DEV && import.meta.glob<{ default: Component }>('/src/parts.vue')),
}
