import type { Numeric } from '@/common/numeric'

/** As records hold it; a place without coordinates isn't on the map. */
export interface MapPoint {
  longitude?: Numeric | null
  latitude?: Numeric | null
}

export interface MapMarker extends MapPoint {
  /** Stands in its pin: `i-package-fill`. */
  icon?: string
  /** One of many on a way: a dot in the place of a pin, which would hide it. */
  dot?: boolean
  /** Always stands below it. */
  text?: string
  /** The one that the page is about is red and lies above the others. */
  chosen?: boolean
}
