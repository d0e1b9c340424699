import { ref } from 'vue'

/** After an answer no button that sends takes a tap for a moment: what opened it is closing, and rows may have moved. */
export const isCoolingDown = ref(false)
let timer = 0
let end = 0
function restFor(ms: number) {
  isCoolingDown.value = true
  end = Math.max(end, performance.now() + ms)
  clearTimeout(timer)
  timer = window.setTimeout(() => {
    isCoolingDown.value = false
    end = 0
  }, end - performance.now())
}

export const startTapCooldown = () => restFor(500)
/** Where a row has gone, the next one lies under the finger, and the second of two taps can be slow. */
export const startRemovalCooldown = () => restFor(1000)

/** Takes a row out, unless the tap is the second of two quick ones, which isn't meant for the row that has moved up. */
export function removeWithCooldown(remove: () => void) {
  if (isCoolingDown.value) return startTapCooldown()
  remove()
  startRemovalCooldown()
}
