import { beforeEach, expect, test, vi } from 'vitest'
import { showConfirm } from './feedback'
import { pendingOverlays, showOverlay, closeTopOverlay, signalPageLeave, blockTaps } from './overlays'

const shown = () => document.querySelector('.van-dialog__header')?.textContent
const press = async (button: 'confirm' | 'cancel') => {
  document.querySelector<HTMLElement>(`.van-dialog__${button}`)!.click()
  await new Promise((done) => setTimeout(done))
}
beforeEach(signalPageLeave)

test('questions wait for each other, and each gets its answer', async () => {
  const answers = [showConfirm({ content: '一' }), showConfirm({ content: '二' }), showConfirm({ content: '三' })]
  await expect.poll(shown).toBe('一')
  await press('confirm')
  await expect.poll(shown).toBe('二')
  await press('cancel')
  await expect.poll(shown).toBe('三')
  expect(closeTopOverlay()).toBe(true)
  expect(await Promise.all(answers)).toEqual([true, false, false])
  expect(closeTopOverlay()).toBe(false)
})

test('whoever leaves the page says no to all that it asked, also to what still waited', async () => {
  const answers = [showConfirm({ content: '一' }), showConfirm({ content: '二' })]
  await expect.poll(() => pendingOverlays.value).toBe(1)
  signalPageLeave()
  expect(await Promise.all(answers)).toEqual([false, false])
  expect(pendingOverlays.value).toBe(0)
})

test('the back key closes what opened last', async () => {
  const gone: string[] = []
  const open = (name: string) => showOverlay(() => () => gone.push(name))
  const all = [open('sheet'), open('question')]
  closeTopOverlay()
  closeTopOverlay()
  await Promise.all(all)
  expect(gone).toEqual(['question', 'sheet'])
})

test('a burst of taps is held to its end, also a slow one', () => {
  vi.useFakeTimers()
  const isHeld = () => document.querySelector<HTMLElement>('#frame')!.style.pointerEvents === 'none'
  const tap = () => dispatchEvent(new Event('pointerdown'))
  blockTaps()
  vi.advanceTimersByTime(200)
  for (let taps = 0; taps < 3; taps++) {
    tap()
    vi.advanceTimersByTime(400)
    expect(isHeld()).toBe(true)
  }
  vi.advanceTimersByTime(200)
  // What comes later is meant.
  tap()
  expect(isHeld()).toBe(false)
  vi.useRealTimers()
})
