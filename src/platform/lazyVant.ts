/**
 * Rarely used Vant functions. Import this file dynamically, because a dynamic import of `vant` itself would load all of
 * Vant.
 */
export { closeNotify, showImagePreview, showNotify } from 'vant'
