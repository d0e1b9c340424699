import { onUnmounted, ref } from 'vue'

/**
 * Counts the seconds until another code can be sent by SMS: 60 to 0, then nothing.
 *
 *     const { left, start } = useCountdown()
 *     <ActionButton small soft @click="send">{{ left ?? '获取' }}</ActionButton>
 */
export function useCountdown(seconds = 60) {
  const secondsLeft = ref<number>()
  let timer = 0

  function start() {
    clearInterval(timer)
    secondsLeft.value = seconds
    // By the clock: while the user reads the message, the app stands still.
    const began = Date.now()
    timer = window.setInterval(() => {
      const now = seconds - Math.round((Date.now() - began) / 1000)
      secondsLeft.value = now < 0 ? undefined : now
      if (now < 0) clearInterval(timer)
    }, 1000)
  }
  onUnmounted(() => clearInterval(timer))

  return { secondsLeft, start }
}
