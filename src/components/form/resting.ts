import { ref } from 'vue'

/** After an answer no button that sends takes a tap for a moment: what opened it is closing, and rows may have moved. */
export const resting = ref(false)
let timer = 0
export function rest() {
  resting.value = true
  clearTimeout(timer)
  timer = window.setTimeout(() => (resting.value = false), 500)
}
