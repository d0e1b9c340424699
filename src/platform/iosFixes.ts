import { system } from './native'

/** What other phones do by themselves. */
export function applyIosFixes() {
  if (system !== 'ios' && !/iPhone|iPad/.test(navigator.userAgent)) return
  zoomByHand()
  suitLetters()
  // He may have been to the phone's settings.
  document.addEventListener('visibilitychange', suitLetters)
  tellLongPresses()
}

/** They would zoom in at each tap into a field, unless that is forbidden: then it is to two fingers, too. */
function zoomByHand() {
  const view = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (!view) return
  const { content } = view
  const allow = (zoom: boolean) => (view.content = zoom ? content : `${content}, maximum-scale=1`)
  allow(false)
  const begin = ({ touches }: TouchEvent) => allow(touches.length > 1 || (visualViewport?.scale ?? 1) > 1)
  addEventListener('touchstart', begin, { capture: true, passive: true })
}

/** Letters grow as the phone's settings say, up to twice their size. Elsewhere the web view sees to it. */
function suitLetters() {
  const sample = document.createElement('i')
  sample.style.cssText = 'font: -apple-system-body; -webkit-text-size-adjust: none'
  document.body.append(sample)
  // 17 px, if nobody has changed them.
  const growth = parseFloat(getComputedStyle(sample).fontSize) / 17
  sample.remove()
  document.documentElement.style.setProperty('-webkit-text-size-adjust', `${Math.min(growth, 2) * 100}%`)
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
