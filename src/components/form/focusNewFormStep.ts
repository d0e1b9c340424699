import { isTextField } from '@/common/isTextField'
import { blockTaps } from '@/common/overlays'

/**
 * Scrolls to the heading or the first label of a new form step, and focuses it. Call this after a tap has opened the
 * step, because a screen reader would otherwise stay at the buttons below the fields. Also ignores taps for a moment.
 */
export function focusNewFormStep(step: Element | null | undefined) {
  blockTaps()
  // Moving the focus away from a text field would close the phone's keyboard.
  if (isTextField(document.activeElement)) return
  // The labels of form fields have the class `name`.
  const firstText = step?.querySelector<HTMLElement>('h1, h2, [aria-current=step], .name, p')
  if (!firstText) return
  firstText.tabIndex = -1
  firstText.focus({ preventScroll: true })
  // Scroll the text to the middle of the screen. At the bottom edge, the button bar would cover it.
  firstText.scrollIntoView({ block: 'center' })
}
