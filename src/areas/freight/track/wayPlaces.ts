import type { MapMarker } from '@/components/content/mapMarkers'
import type { TrajectoryPoint } from '@/records/place'

/** A driver's way on the map: where it began, where he has been since and, once it is recorded whole, where it ended. */
export const wayPlaces = (points: TrajectoryPoint[], whole: boolean) =>
  points.map((point, at): MapMarker => {
    const { longitude, latitude, address } = point
    const last = at === points.length - 1
    const place = { longitude, latitude, ...((at === 0 || last) && { text: address }) }
    if (at === 0) return { ...place, icon: 'i-flag-fill' }
    if (last && whole) return { ...place, icon: 'i-flag-checkered-fill', chosen: true }
    return last ? place : { ...place, dot: true }
  })
