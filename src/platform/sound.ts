/** Plays a sound from an address; `stop` ends it early. */
export function playSound(address: string, ended?: () => void) {
  const audio = new Audio(address)
  const stop = () => {
    audio.pause()
    audio.src = ''
  }
  audio.onended = () => ended?.()
  audio.onerror = () => ended?.()
  audio.play().catch((error: unknown) => {
    console.info(error)
    ended?.()
  })
  return { stop }
}
