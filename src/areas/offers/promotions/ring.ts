import { onScopeDispose, ref } from 'vue'

/**
 * A light that runs round a ring of cells, slower with each lap, and goes out at the end. It only fills the wait: what
 * is won the server says.
 *
 *     const { lit, run } = useRing(12)      // lit: 1 to 12, or 0 for none
 *     await run()
 */
export function useRing(cells: number) {
  const lit = ref(0)
  let timer = 0
  onScopeDispose(() => clearInterval(timer))

  /** Goes on from one run to the next: who tries again after a failure waits for one slow lap, not for six. */
  let pace = 1

  const run = () =>
    new Promise<void>((done) => {
      const lap = () => {
        timer = window.setInterval(() => {
          lit.value++
          if (lit.value <= cells) return
          clearInterval(timer)
          pace += 5
          lit.value = pace < 30 ? 1 : 0
          if (lit.value) lap()
          else done()
        }, 10 * pace)
      }
      lap()
    })

  return { lit, run }
}
