/*
 * Checks, with plain objects in place of page elements, that cut-off codes are skipped before the
 * nearest one is chosen.
 */
import { expect, test } from 'vitest'
import { findCodeClosestToFrame } from './findCodeClosestToFrame'

const createElement = (x: number, y: number, width: number, height: number) => ({
  getBoundingClientRect: () => ({ x, y, width, height }) as DOMRect,
})
// The picture of an upright phone is tall. The scanner sheet only shows the middle half of the picture.
const video = { videoWidth: 720, videoHeight: 1280, ...createElement(0, 400, 375, 320) }
/**
 * Each code's centre is at x = 360, the middle of the picture, so only `y` matters.
 */
const createCode = (rawValue: string, y: number) => ({ rawValue, boundingBox: { x: 300, y, width: 120, height: 120 } })
/**
 * The scale is 375 / 720 ≈ 0.52. 'hidden' has its centre at y = 100, so it lands 281 px above the
 * video's centre, beyond the visible 160.
 */
const labelsOnRoll = [
  createCode('hidden', 40),
  createCode('upper', 380),
  createCode('middle', 580),
  createCode('lower', 800),
]

test.each([
  ['chooses the code in the middle of the video', labelsOnRoll, video, 'middle'],
  ['chooses the code in a frame above the middle', labelsOnRoll, createElement(100, 400, 175, 120), 'upper'],
  ['ignores a code that the user can’t see', labelsOnRoll.slice(0, 1), video, undefined],
])('%s', (_, codes, frame, expected) => expect(findCodeClosestToFrame(codes, video, frame)?.rawValue).toBe(expected))
