/*
 * Creates the Pinia instance once, when the module first loads.
 */
import { createPinia } from 'pinia'

export const pinia = createPinia()
