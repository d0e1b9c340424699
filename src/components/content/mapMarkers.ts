import type { Numeric } from '@/common/numeric'

/** The coordinates of a server record. The map doesn't show points without coordinates. */
export interface MapPoint {
  longitude?: Numeric | null
  latitude?: Numeric | null
}

export interface MapMarker extends MapPoint {
  /** Icon inside the pin: `i-package-fill`. */
  icon?: string
  /** Show a small dot instead of a pin. Along a route, many pins would hide the route. */
  dot?: boolean
  /** Text below the marker. */
  text?: string
  /** Highlight the marker in red and show it above the others. */
  chosen?: boolean
}
