import { onUnmounted, ref } from 'vue'

/**
 * Counts down the seconds until the user can request another SMS code. `secondsLeft` goes from 60 to 0 and is undefined
 * while no countdown is running.
 *
 *     const { secondsLeft, start } = useCountdown()
 *     <ActionButton small soft @click="send">{{ secondsLeft ?? '获取' }}</ActionButton>
 */
export function useCountdown(seconds = 60) {
  const secondsLeft = ref<number>()
  let timer = 0

  function start() {
    clearInterval(timer)
    secondsLeft.value = seconds
    // Timers stop while the user reads the SMS in another app, so calculate the time from the clock.
    const startTime = Date.now()
    timer = window.setInterval(() => {
      const secondsPassed = Math.round((Date.now() - startTime) / 1000)
      const isOver = secondsPassed > seconds
      secondsLeft.value = isOver ? undefined : seconds - secondsPassed
      if (isOver) clearInterval(timer)
    }, 1000)
  }
  onUnmounted(() => clearInterval(timer))

  return { secondsLeft, start }
}
