/**
 * Plays a sound. Call `stop` of the returned object to end the sound early. `onEnd` is called when the sound has ended
 * by itself or can't be played.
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
