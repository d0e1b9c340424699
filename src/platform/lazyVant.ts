/**
 * Vant functions that few users need, so import this file dynamically. A dynamic import of `vant` itself would load all
 * of Vant.
 */
export { closeNotify, showImagePreview, showNotify } from 'vant'
