/** Parts of the kit that few visits need. Loading the kit itself late would keep all of it. */
export { closeNotify, showImagePreview, showNotify } from 'vant'
