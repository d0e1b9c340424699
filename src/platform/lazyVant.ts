/** Functions of Vant that few users need. This file loads them on demand. `import('vant')` would load all of Vant. */
export { closeNotify, showImagePreview, showNotify } from 'vant'
