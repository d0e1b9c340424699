import { expect, test } from 'vitest'
import { placeAreaAtIndex } from './placeAreaAtIndex'

// 重庆 moves from index 4 to 0 and 北京 takes index 4, while the rest stay put.
test.each([
  ['重庆,北京,上海', '重庆', 0, '重庆,北京,上海'],
  ['北京,上海,天津,河北,重庆', '重庆', 0, '重庆,上海,天津,河北,北京'],
  ['Ilvaro区,渝中区,江北区', 'Ilvaro区', 1, '渝中区,Ilvaro区,江北区'],
  ['Ilvaro区', 'Ilvaro区', 1, 'Ilvaro区'],
  ['渝中区,江北区', 'Ilvaro区', 1, '渝中区,江北区'],
])('in %s, moves %s to index %i: %s', (names, areaName, targetIndex, expectedNames) => {
  const areas = names.split(',').map((name) => ({ name }))
  const reorderedNames = placeAreaAtIndex(areas, areaName, targetIndex).map(({ name }) => name)
  expect(reorderedNames).toEqual(expectedNames.split(','))
})
