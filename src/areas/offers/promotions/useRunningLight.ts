import { onScopeDispose, ref } from 'vue'

/** Time that the light stays on each cell during the first lap, in milliseconds. */
const firstStepDuration = 10
/** Additional time per cell in each further lap. */
const slowdownPerLap = 50
/** The animation ends when the time per cell reaches this limit. */
const maxStepDuration = 300

/**
 * Animates a light that runs around a board of prizes and slows down with each lap. The animation doesn't affect the
 * prize, which the server chooses.
 *
 *     const { litCell, playLightAnimation } = useRunningLight(12)      // litCell: 1 to 12, or 0 while the light is off
 *     await playLightAnimation()
 */
export function useRunningLight(cellCount: number) {
  const litCell = ref(0)
  let timer = 0
  onScopeDispose(() => clearInterval(timer))

  /**
   * Time per cell in the current lap. The light stays slow after the last lap, so users who try again after a failed
   * request only wait for one slow lap instead of all six.
   */
  let stepDuration = firstStepDuration

  const playLightAnimation = () =>
    new Promise<void>((resolve) => {
      function startLap() {
        timer = window.setInterval(() => {
          litCell.value++
          const isLapComplete = litCell.value > cellCount
          if (!isLapComplete) return
          clearInterval(timer)
          stepDuration += slowdownPerLap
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

  return { litCell, playLightAnimation }
}
