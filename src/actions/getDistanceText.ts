import { getDistanceTo } from '@/platform/location'

/** How far a place is from the phone: "850m", "1.2km"; nothing when it can't be known. */
export async function getDistanceText(longitude: number, latitude: number) {
  const exact = await getDistanceTo(longitude, latitude)
  if (exact === undefined) return undefined
  const metres = Math.floor(exact) + 1
  return metres > 1000 ? `${(metres / 1000).toFixed(1)}km` : `${metres}m`
}
