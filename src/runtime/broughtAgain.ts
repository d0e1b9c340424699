import { lasting } from './lasting'

/** The link or notice that has led somewhere last. */
const led = lasting({ link: '', notice: '' }, 'led')

/** Until the app is touched or left; what arrives by then has started it. */
let starting = true
for (const end of ['pointerdown', 'visibilitychange']) {
  globalThis.addEventListener?.(end, () => (starting = false), { capture: true, once: true })
}

/**
 * Whether the phone only starts the app again after it has closed it in the back. It brings the link or the notice
 * along that had started it before, and that would open once more over what was left.
 */
export function broughtAgain(kind: keyof typeof led, what: string) {
  const again = starting && what !== '' && led[kind] === what
  if (what) {
    led[kind] = what
    starting = false
  }
  return again
}
