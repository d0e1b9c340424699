import type { Numeric } from '@/common/numeric'

/** Coordinates as the server sends them. Points without coordinates don't appear on the map. */
export interface MapPoint {
  longitude?: Numeric | null
  latitude?: Numeric | null
}

export interface MapMarker extends MapPoint {
  /** Icon inside the pin: `i-package-fill`. */
  icon?: string
  /** Show a small dot instead of a pin, for example along a route that many pins would hide. */
  showAsDot?: boolean
  /** Text below the marker. */
  text?: string
  /** Highlight the marker in red and show it above the others. */
  chosen?: boolean
}
