import { system } from './native'

/** Makes the app behave on iPhones as it does on other phones. */
export function applyIosFixes() {
  if (system !== 'ios' && !/iPhone|iPad/.test(navigator.userAgent)) return
  preventZoomOnFocus()
  adjustFontSize()
  // The user may have changed the font size in the phone's settings.
  document.addEventListener('visibilitychange', adjustFontSize)
  emulateContextMenuEvent()
}

/**
 * Stops iPhones from zooming in whenever the user taps an input field. This is only possible by turning off all
 * zooming, so turn it on again while the user zooms with two fingers.
 */
function preventZoomOnFocus() {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (!viewport) return
  const { content } = viewport
  const setZoomAllowed = (isAllowed: boolean) => {
    viewport.content = isAllowed ? content : `${content}, maximum-scale=1`
  }
  setZoomAllowed(false)
  function onTouchStart({ touches }: TouchEvent) {
    const isZoomed = (visualViewport?.scale ?? 1) > 1
    setZoomAllowed(touches.length > 1 || isZoomed)
  }
  addEventListener('touchstart', onTouchStart, { capture: true, passive: true })
}

/** Adjusts the app's text to the font size in the phone's settings, up to twice the normal size. */
function adjustFontSize() {
  // The font `-apple-system-body` has the size from the phone's settings. Measure it with a temporary element.
  const sample = document.createElement('i')
  sample.style.cssText = 'font: -apple-system-body; -webkit-text-size-adjust: none'
  document.body.append(sample)
  const phoneFontSize = parseFloat(getComputedStyle(sample).fontSize)
  sample.remove()
  const defaultFontSize = 17
  const scale = Math.min(phoneFontSize / defaultFontSize, 2)
  document.documentElement.style.setProperty('-webkit-text-size-adjust', `${scale * 100}%`)
}

/** Sends a 'contextmenu' event when the user holds a finger on an element. Other phones send this event themselves. */
function emulateContextMenuEvent() {
  const longPressTime = 500
  let startTouch = { clientX: 0, clientY: 0 }
  let timer = 0
  let isHandled = false
  const cancel = () => clearTimeout(timer)

  addEventListener(
    'touchstart',
    ({ target, touches }) => {
      cancel()
      isHandled = false
      startTouch = touches[0]!
      function sendEvent() {
        const event = new MouseEvent('contextmenu', { bubbles: true, cancelable: true })
        // `dispatchEvent` returns false if a listener has called `preventDefault`.
        isHandled = !target?.dispatchEvent(event)
      }
      if (touches.length === 1) timer = window.setTimeout(sendEvent, longPressTime)
    },
    { passive: true },
  )
  addEventListener(
    'touchmove',
    ({ touches }) => {
      const { clientX, clientY } = touches[0]!
      const distance = Math.hypot(clientX - startTouch.clientX, clientY - startTouch.clientY)
      if (distance > 10) cancel()
    },
    { passive: true },
  )
  addEventListener('touchcancel', cancel)
  addEventListener(
    'touchend',
    (event) => {
      cancel()
      // After a long press, lifting the finger must not count as a tap.
      if (isHandled) event.preventDefault()
    },
    { passive: false },
  )
}
