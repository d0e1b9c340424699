/*
 * Tests how touches add up to the scratched area and when the mask disappears.
 */
import { expect, test, vi } from 'vitest'
import { ScratchCard } from './scratch'

function createCard(onReveal = () => {}) {
  const canvas = document.createElement('canvas')
  const context = { scale() {}, fillRect() {}, drawImage() {}, clearRect: vi.fn() }
  canvas.getContext = (() => context) as never
  return new ScratchCard(canvas, {}, onReveal)
}

test('removes the rest of the mask once 30% of the card is scratched', () => {
  const onReveal = vi.fn()
  const card = createCard(onReveal)
  // The first touch counts twice, and each further place once. Scratching the same place again doesn't count.
  card.eraser(10, 10, true)
  for (let touch = 0; touch < 50; touch++) card.eraser(12, 12, false)
  expect(card.clearPoints).toHaveLength(2)
  // Places are 30 apart, beyond the 10 that a square reaches, so each one is new.
  for (let place = 1; place < 38; place++) card.eraser(10 + (place % 10) * 30, 10 + Math.floor(place / 10) * 30, false)
  expect(card.clearPoints).toHaveLength(39)
  // The threshold is 0.3 × 340 × 150 = 15,300. The last touch counted only the 38 earlier squares,
  // 38 × 400 = 15,200. The next touch counts all 39, which is 15,600.
  card.lift()
  expect(onReveal).not.toHaveBeenCalled()
  card.eraser(10, 10, false)
  card.lift()
  expect(onReveal).toHaveBeenCalledOnce()
})
