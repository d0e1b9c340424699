/*
 * Checks how dialogs, other overlays, tap blocking and toasts behave over time, using the real
 * Vant elements in the document. Overlays and toasts live in module state that all tests share, so
 * a page leave is signalled before each test to end what the previous one left open. Some tests
 * wait in real time, others switch to fake timers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showConfirm, toast } from './feedback'
import { pendingOverlays, showOverlay, closeTopOverlay, signalPageLeave, blockTaps } from './overlays'

const getDialogTitle = () => document.querySelector('.van-dialog__header')?.textContent
const tapButton = async (button: 'confirm' | 'cancel') => {
  document.querySelector<HTMLElement>(`.van-dialog__${button}`)!.click()
  // Waits for a new task, so that the promise callbacks that pass on the answer have run.
  await new Promise((done) => setTimeout(done))
}
beforeEach(signalPageLeave)
afterEach(() => void vi.useRealTimers())

test('shows several dialogs one after another and returns the answer to each of them', async () => {
  const answers = [showConfirm({ content: '一' }), showConfirm({ content: '二' }), showConfirm({ content: '三' })]
  await expect.poll(getDialogTitle).toBe('一')
  await tapButton('confirm')
  await expect.poll(getDialogTitle).toBe('二')
  await tapButton('cancel')
  await expect.poll(getDialogTitle).toBe('三')
  // The third dialog closes without a button. It has a cancel button, so this counts as "no".
  expect(closeTopOverlay()).toBe(true)
  expect(await Promise.all(answers)).toEqual([true, false, false])
  expect(closeTopOverlay()).toBe(false)
})

test('answers all open and waiting dialogs with "no" when the user leaves the page', async () => {
  const answers = [showConfirm({ content: '一' }), showConfirm({ content: '二' })]
  // The second dialog is still queued and isn't counted. It must get its answer without ever
  // opening.
  await expect.poll(() => pendingOverlays.value).toBe(1)
  signalPageLeave()
  expect(await Promise.all(answers)).toEqual([false, false])
  expect(pendingOverlays.value).toBe(0)
})

test('closes the overlay that opened last', async () => {
  const closed: string[] = []
  const open = (name: string) => showOverlay(() => () => closed.push(name))
  const overlays = [open('sheet'), open('question')]
  closeTopOverlay()
  closeTopOverlay()
  await Promise.all(overlays)
  expect(closed).toEqual(['question', 'sheet'])
})

test('ignores taps until the longer of two overlapping periods ends', async () => {
  const { classList } = document.querySelector('#frame')!
  // Wait for the end of the periods that the overlays of earlier tests have started.
  await expect.poll(() => classList.contains('taps-blocked')).toBe(false)
  // Fake timers can't advance a period that began on real ones, so switch only after the wait.
  vi.useFakeTimers()
  blockTaps(1000)
  blockTaps()
  // The second, shorter call must not end the first period early: taps are still blocked at 900 ms
  // and accepted at 1100 ms.
  vi.advanceTimersByTime(900)
  expect(classList.contains('taps-blocked')).toBe(true)
  vi.advanceTimersByTime(200)
  expect(classList.contains('taps-blocked')).toBe(false)
})

// A character adds 200 ms, within limits of 2000 and 8000: 24 characters give 4800, 60 would give
// 12,000. A tap at 1000 ms does nothing, because the listener is added after 3000 ms.
test.each([
  ['short messages for two seconds', 5, undefined, 2000],
  ['longer messages until a slow reader has read them', 24, undefined, 4800],
  ['no message for more than eight seconds', 60, undefined, 8000],
  ['longer messages in full even if the user taps twice by mistake', 24, 1000, 4800],
  ['longer messages until the user taps something after three seconds', 24, 4000, 4000],
])('shows %s', async (_, messageLength, tapTime, expectedDuration) => {
  vi.useFakeTimers()
  toast('字'.repeat(messageLength))
  const step = 50
  const isVisible = () =>
    [...document.querySelectorAll<HTMLElement>('.van-toast:not([class*=leave])')].some(
      ({ style }) => style.display !== 'none',
    )
  let visibleTime = 0
  do {
    // Tap before advancing the clock, so that the tap happens at exactly `tapTime`.
    if (visibleTime === tapTime) document.body.click()
    await vi.advanceTimersByTimeAsync(step)
    visibleTime += step
  } while (isVisible() && visibleTime < 10_000)
  // Vant needs a moment to show and hide the message.
  expect(Math.abs(visibleTime - expectedDuration)).toBeLessThan(200)
})
