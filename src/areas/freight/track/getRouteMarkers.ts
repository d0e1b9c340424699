import type { MapMarker } from '@/components/content/mapMarkers'
import type { TrajectoryPoint } from '@/records/place'

/**
 * Returns the map markers for a driver's route: a flag at the start, dots along the way, and a pin at the end. If the
 * route is complete, a chequered flag replaces the pin.
 */
export function getRouteMarkers(points: TrajectoryPoint[], isComplete: boolean) {
  return points.map(({ longitude, latitude, address }, index): MapMarker => {
    const isStart = index === 0
    const isEnd = index === points.length - 1
    if (isStart) return { longitude, latitude, text: address, icon: 'i-flag-fill' }
    if (!isEnd) return { longitude, latitude, showAsDot: true }
    if (!isComplete) return { longitude, latitude, text: address }
    return { longitude, latitude, text: address, icon: 'i-flag-checkered-fill', chosen: true }
  })
}
