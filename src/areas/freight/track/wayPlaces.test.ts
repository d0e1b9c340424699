/*
 * Turns each place into its icon's bare name plus its text, with a dot or a pin where there is no
 * icon, and compares the whole way at once.
 */
import { expect, test } from 'vitest'
import { wayPlaces } from './wayPlaces'

test('a way has a flag where it began, and one where it ended once it is whole', () => {
  const way = ['桑溪镇', '南坡村', '青禾县'].map((address) => ({ address, longitude: 106, latitude: 29, time: '' }))
  const signs = (count: number, whole: boolean) =>
    wayPlaces(way.slice(0, count), whole).map(
      ({ dot, icon = dot ? '·' : 'pin', text = '' }) => icon.replace(/^i-|-fill$/g, '') + text,
    )
  expect(signs(3, true)).toEqual(['flag桑溪镇', '·', 'flag-checkered青禾县'])
  expect(signs(3, false)).toEqual(['flag桑溪镇', '·', 'pin青禾县'])
  // The only point is first and last, and the first comes before.
  expect(signs(1, true)).toEqual(['flag桑溪镇'])
})
