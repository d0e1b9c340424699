import { getDistanceFromPhone } from '@/platform/location'

/**
 * Returns the distance from the phone to a place, such as "850m" or "1.2km". Returns undefined if the distance is
 * unknown.
 */
export async function formatDistanceFromPhone(longitude: number, latitude: number) {
  const exactMeters = await getDistanceFromPhone(longitude, latitude)
  if (exactMeters === undefined) return undefined
  // Round up to the next meter, so that the distance is never "0m".
  const meters = Math.floor(exactMeters) + 1
  return meters > 1000 ? `${(meters / 1000).toFixed(1)}km` : `${meters}m`
}
