import type { MapMarker } from '@/components/content/mapMarkers'
import type { TrajectoryPoint } from '@/records/place'

/**
 * Returns the map markers for a driver's route: a flag at the start, dots along the way, and a pin at the end. If the
 * route is complete, a chequered flag replaces the pin.
 */
export const getRouteMarkers = (points: TrajectoryPoint[], isComplete: boolean) =>
  points.map(({ longitude, latitude, address }, index): MapMarker => {
    const isFirst = index === 0
    const isLast = index === points.length - 1
    if (isFirst) return { longitude, latitude, text: address, icon: 'i-flag-fill' }
    if (!isLast) return { longitude, latitude, showAsDot: true }

    const lastMarker = { longitude, latitude, text: address }
    return isComplete ? { ...lastMarker, icon: 'i-flag-checkered-fill', chosen: true } : lastMarker
  })
