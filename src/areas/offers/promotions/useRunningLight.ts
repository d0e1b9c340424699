import { onScopeDispose, ref } from 'vue'

/** Time that the light stays on a cell during the first lap, in milliseconds. */
const firstStepDuration = 10
/** The animation ends before the light becomes slower than this. */
const maxStepDuration = 300

/**
 * Animates a light that runs around a board of prizes and slows down with each lap. The animation only builds suspense.
 * The server chooses the prize.
 *
 *     const { litCell, runLight } = useRunningLight(12)      // litCell: 1 to 12, or 0 while the light is off
 *     await runLight()
 */
export function useRunningLight(cellCount: number) {
  const litCell = ref(0)
  let timer = 0
  onScopeDispose(() => clearInterval(timer))

  /**
   * Time per cell in the current lap. Not reset at the end, so users who try again after a failed request wait for only
   * one slow lap instead of six.
   */
  let stepDuration = firstStepDuration

  const runLight = () =>
    new Promise<void>((resolve) => {
      function startLap() {
        timer = window.setInterval(() => {
          litCell.value++
          const isLapComplete = litCell.value > cellCount
          if (!isLapComplete) return
          clearInterval(timer)
          stepDuration += 50
          if (stepDuration < maxStepDuration) {
            litCell.value = 1
            startLap()
          } else {
            litCell.value = 0
            resolve()
          }
        }, stepDuration)
      }
      startLap()
    })

  return { litCell, runLight }
}
