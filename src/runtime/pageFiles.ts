import type { Component } from 'vue'
import './focus'

export { isPage, findPageSettings } from './pages'

/**
 * Where the code of each page lies. The list of all pages weighs more than the home tab, so it comes in
 * a file of its own, fetched once the app stands.
 */
export const pageFiles = {
  ...import.meta.glob<{ default: Component }>('/src/pages/**/*.vue'),
  ...(import.meta.env.DEV && import.meta.glob<{ default: Component }>('/src/parts.vue')),
}
