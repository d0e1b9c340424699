import { onMounted, onUnmounted, ref } from 'vue'

const seconds = 60

/** Seconds until another code may be asked for, and then the word that asks for it. Runs from the first drawing. */
export function useCountdown() {
  const num = ref<number | '获取'>(seconds)
  let timer: ReturnType<typeof setInterval> | undefined

  function start() {
    clearInterval(timer)
    num.value = seconds
    // By the clock: a phone slows down the timers of an app that nobody looks at.
    const began = Date.now()
    timer = setInterval(() => {
      const left = seconds - Math.round((Date.now() - began) / 1000)
      num.value = left < 0 ? '获取' : left
      if (left < 0) clearInterval(timer)
    }, 1000)
  }
  onMounted(start)
  onUnmounted(() => clearInterval(timer))

  return { num, start }
}
