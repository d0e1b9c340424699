import { createApp } from 'vue'
import { NoAnswer } from '@/api/request'
import { pinia } from '@/store'
import { startPages } from '@/runtime/stack'
import App from './App.vue'

export async function start() {
  const app = createApp(App)
  app.use(pinia)
  app.config.errorHandler = (error) => {
    if (!(error instanceof NoAnswer)) console.error(error)
  }
  app.mount('#app')
  await startPages()
}
