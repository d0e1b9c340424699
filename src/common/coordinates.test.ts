import { expect, test } from 'vitest'
import { gcj02ToWgs84, wgs84ToGcj02 } from './coordinates'

test('a place in Beijing lies where Chinese maps show it, and comes back; one abroad stays', () => {
  const place = { longitude: 116.404, latitude: 39.915 }
  const shown = wgs84ToGcj02(place)
  expect(shown.longitude).toBeCloseTo(116.410244, 6)
  expect(shown.latitude).toBeCloseTo(39.916404, 6)
  const back = gcj02ToWgs84(shown)
  expect(back.longitude).toBeCloseTo(place.longitude, 6)
  expect(back.latitude).toBeCloseTo(place.latitude, 6)
  expect(wgs84ToGcj02({ longitude: 2.35, latitude: 48.86 })).toEqual({ longitude: 2.35, latitude: 48.86 })
})
