/**
 * Plays a sound and returns a function `stop` that ends it early. Calls `onEnd` at the end, or
 * if the sound can't be played.
 */
export function playSound(url: string, onEnd?: () => void) {
  const audio = new Audio(url)
  function stop() {
    audio.pause()
    audio.src = ''
  }
  audio.onended = () => onEnd?.()
  audio.onerror = () => onEnd?.()
  audio.play().catch((error: unknown) => {
    console.info(error)
    onEnd?.()
  })
  return { stop }
}
