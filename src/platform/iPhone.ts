import { system } from './native'

/** What other phones do by themselves. */
export function helpIPhones() {
  if (system !== 'ios' && !/iPhone|iPad/.test(navigator.userAgent)) return
  // They would zoom in at each tap into a field. Others would forbid two fingers to zoom.
  const view = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (view) view.content += ', maximum-scale=1'
  tellLongPresses()
}

/** Others tell a page by `contextmenu` that a finger stays where it is. */
function tellLongPresses() {
  let start = { clientX: 0, clientY: 0 }
  let timer = 0
  let taken = false
  const stop = () => clearTimeout(timer)
  addEventListener(
    'touchstart',
    ({ target, touches }) => {
      stop()
      taken = false
      start = touches[0]!
      const tell = () =>
        (taken = !target?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true })))
      if (touches.length === 1) timer = window.setTimeout(tell, 500)
    },
    { passive: true },
  )
  addEventListener(
    'touchmove',
    ({ touches }) => {
      const { clientX, clientY } = touches[0]!
      if (Math.hypot(clientX - start.clientX, clientY - start.clientY) > 10) stop()
    },
    { passive: true },
  )
  addEventListener('touchcancel', stop)
  addEventListener(
    'touchend',
    (event) => {
      stop()
      // Letting go is no tap then.
      if (taken) event.preventDefault()
    },
    { passive: false },
  )
}
