type Coordinate = string | number | undefined
interface Point {
  lat?: Coordinate
  lng?: Coordinate
}

/** Metres between two places, near enough within a county. */
export const getDistanceInMetres = (one: Point, other: Point) =>
  Math.hypot((Number(one.lat) - Number(other.lat)) * 111_000, (Number(one.lng) - Number(other.lng)) * 96_500)
