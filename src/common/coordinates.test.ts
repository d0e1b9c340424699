/*
 * Checks the conversion against fixed values for Beijing, then the way back, then a place outside
 * China.
 */
import { expect, test } from 'vitest'
import { gcj02ToWgs84, wgs84ToGcj02 } from './coordinates'

test('converts a place in Beijing in both directions, and leaves a place in Paris as it is', () => {
  const beijing = { longitude: 116.404, latitude: 39.915 }
  const onChineseMap = wgs84ToGcj02(beijing)
  // Six digits allow a difference of 0.0000005 degrees, about five centimetres.
  expect(onChineseMap.longitude).toBeCloseTo(116.410244, 6)
  expect(onChineseMap.latitude).toBeCloseTo(39.916404, 6)
  const convertedBack = gcj02ToWgs84(onChineseMap)
  expect(convertedBack.longitude).toBeCloseTo(beijing.longitude, 6)
  expect(convertedBack.latitude).toBeCloseTo(beijing.latitude, 6)

  const paris = { longitude: 2.35, latitude: 48.86 }
  // Compared exactly, since no formula is applied there.
  expect(wgs84ToGcj02(paris)).toEqual({ longitude: 2.35, latitude: 48.86 })
})
