export { store } from './app'
export { chat } from './chat'
export { pinia } from './pinia'
