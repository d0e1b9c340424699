/*
 * Reduces each marker to a short string, its icon's bare name plus its text, so that a whole route
 * fits into one comparison.
 */
import { expect, test } from 'vitest'
import { getRouteMarkers } from './getRouteMarkers'

test('marks the start of a route with a flag, and its end with another flag once the route is complete', () => {
  const route = ['桑溪镇', '南坡村', '青禾县'].map((address) => ({ address, longitude: 106, latitude: 29, time: '' }))
  const describeMarkers = (pointCount: number, isComplete: boolean) =>
    getRouteMarkers(route.slice(0, pointCount), isComplete).map(
      ({ showAsDot, icon = showAsDot ? '·' : 'pin', text = '' }) => icon.replace(/^i-|-fill$/g, '') + text,
    )
  expect(describeMarkers(3, true)).toEqual(['flag桑溪镇', '·', 'flag-checkered青禾县'])
  expect(describeMarkers(3, false)).toEqual(['flag桑溪镇', '·', 'pin青禾县'])
  // A single point is both start and end. The start wins, even if the route is complete.
  expect(describeMarkers(1, true)).toEqual(['flag桑溪镇'])
})
