import { expect, test, vi } from 'vitest'
import { ScratchCard } from './scratch'

function card(revealed = () => {}) {
  const canvas = document.createElement('canvas')
  const pen = { scale() {}, fillRect() {}, drawImage() {}, clearRect: vi.fn() }
  canvas.getContext = (() => pen) as never
  return new ScratchCard(canvas, {}, revealed)
}

test('rubbing three tenths of the card takes the rest away', () => {
  const revealed = vi.fn()
  const scratched = card(revealed)
  // A start on a fresh place counts twice, each further place once; the same place never again.
  scratched.eraser(10, 10, true)
  for (let again = 0; again < 50; again++) scratched.eraser(12, 12, false)
  expect(scratched.clearPoints).toHaveLength(2)
  for (let place = 1; place < 38; place++)
    scratched.eraser(10 + (place % 10) * 30, 10 + Math.floor(place / 10) * 30, false)
  expect(scratched.clearPoints).toHaveLength(39)
  scratched.lift()
  expect(revealed).not.toHaveBeenCalled()
  scratched.eraser(10, 10, false)
  scratched.lift()
  expect(revealed).toHaveBeenCalledOnce()
})
