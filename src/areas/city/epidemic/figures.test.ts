/*
 * Checks that a named area trades places with the one at the given index.
 */
import { expect, test } from 'vitest'
import { placed } from './figures'

// In the fourth row, index 1 is past the end, so nothing moves.
test.each([
  ['重庆,北京,上海', '重庆', 0, '重庆,北京,上海'],
  ['北京,上海,天津,河北,重庆', '重庆', 0, '重庆,上海,天津,河北,北京'],
  ['Ilvaro区,渝中区,江北区', 'Ilvaro区', 1, '渝中区,Ilvaro区,江北区'],
  ['Ilvaro区', 'Ilvaro区', 1, 'Ilvaro区'],
  ['渝中区,江北区', 'Ilvaro区', 1, '渝中区,江北区'],
])('%s with %s at place %i becomes %s', (names, name, place, then) => {
  const areas = names.split(',').map((one) => ({ name: one }))
  expect(placed(areas, name, place).map((one) => one.name)).toEqual(then.split(','))
})
