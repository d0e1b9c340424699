/*
 * Runs `treatDoubleTapsAsSingle` against simulated clicks and checks which of them still reach the
 * tapped element. The listeners are installed once for the whole file, and the module keeps its
 * first and latest tap between tests. For this reason, `tap` places its events on an artificial
 * timeline that jumps ahead before each test. The taps in one test build on each other, so their
 * order matters.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { blockTaps } from './overlays'
import { treatDoubleTapsAsSingle } from './treatDoubleTapsAsSingle'

treatDoubleTapsAsSingle()
// Taps land at position 0, 0 unless a test passes coordinates, so `#first` and `#second` count as
// the same place.
document.body.insertAdjacentHTML(
  'beforeend',
  `<div id="first"></div><div id="second"></div><div class="quick"></div>
  <label><span id="label-text"></span><input id="field" type="checkbox" /></label>`,
)

/**
 * Start time of the current test in ms. Each test starts long after the taps of the previous one, and after those of
 * other test files in the same process.
 */
let startTime = performance.now()
beforeEach(() => void (startTime += 10_000))

/** Taps an element some ms after the start of the test. Returns whether the event has reached the element. */
function tap(selector: string, time: number, options: MouseEventInit = {}, type = 'click') {
  const element = document.querySelector(selector)!
  const onClick = vi.fn()
  element.addEventListener(type, onClick, { once: true })
  const click = new MouseEvent(type, { bubbles: true, cancelable: true, detail: 1, ...options })
  // The browser sets `timeStamp` itself and makes it read-only, so an own property has to hide it.
  Object.defineProperty(click, 'timeStamp', { value: startTime + time })
  element.dispatchEvent(click)
  element.removeEventListener(type, onClick)
  return onClick.mock.calls.length === 1
}

test('ignores a series of quick taps at the same place, but not for longer than a second', () => {
  // The taps at 450 and 900 each come less than 500 ms after the one before. At 1350, more than
  // 1000 ms have passed since the first tap.
  expect([0, 450, 900, 1350].map((time) => tap(time ? '#second' : '#first', time))).toEqual([true, false, false, true])
})

test.each([
  ['half a second later', 500, {}],
  ['at another place', 100, { clientX: 40 }],
  ['by a keyboard or a screen reader', 100, { detail: 0 }],
])('accepts a second click %s', (_, time, options) => {
  expect([tap('#first', 0), tap('#second', time, options)]).toEqual([true, true])
})

test('accepts the browser’s click on the field of a tapped label, but no second tap, however late the page receives both', () => {
  expect([tap('#label-text', 0), tap('#field', 1), tap('#label-text', 2)]).toEqual([true, true, false])
  expect([tap('#field', 2000), tap('#field', 2001)]).toEqual([true, false])
})

test('ignores the `dblclick` event after an ignored click, but not after two quick taps on the same map', () => {
  expect([tap('#first', 0), tap('.quick', 200), tap('.quick', 200, {}, 'dblclick')]).toEqual([true, false, false])
  // Both taps share the same `.quick` element, so the `dblclick` passes too.
  expect([tap('.quick', 2000), tap('.quick', 2200), tap('.quick', 2200, {}, 'dblclick')]).toEqual([true, true, true])
})

test('accepts all taps on a quick element, but not a double tap that only ends or starts there', () => {
  expect([tap('#first', 0), tap('.quick', 100)]).toEqual([true, false])
  expect([tap('.quick', 1000), tap('.quick', 1100), tap('#first', 1200)]).toEqual([true, true, false])
})

test('ignores a second tap some way from the first one if the first one has opened something', () => {
  // `startTime` runs ahead of the real clock. The block has to end after the first tap to widen
  // the distance from 30 to 60 pixels.
  vi.spyOn(performance, 'now').mockReturnValue(startTime)
  tap('#first', 0)
  blockTaps()
  expect([tap('#second', 350, { clientX: 50 }), tap('#second', 400, { clientX: 100 })]).toEqual([false, true])
  vi.restoreAllMocks()
})

test('ignores the second half of a double tap if the app has blocked the first half', () => {
  blockTaps()
  expect([tap('#first', 0), tap('#second', 350)]).toEqual([true, false])
})
