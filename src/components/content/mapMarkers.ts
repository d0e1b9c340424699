import type { Numeric } from '@/common/numeric'

/** Zoom level that shows the whole region. */
export const minZoom = 6
/** Zoom level that shows a single street. */
export const maxZoom = 17

/** Coordinates from the server. A point without valid coordinates doesn't appear on the map. */
export interface MapPoint {
  longitude?: Numeric | null
  latitude?: Numeric | null
}

export interface MapMarker extends MapPoint {
  /** Icon inside the pin, such as `i-package-fill`. */
  icon?: string
  /** Show a small dot instead of a pin. Use this for points along a route, because many pins would hide the route. */
  showAsDot?: boolean
  /** Text below the marker. */
  text?: string
  /** Highlight the marker in red and show it above the others. */
  chosen?: boolean
}
