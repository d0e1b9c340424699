type Coordinate = string | number | undefined
interface Point {
  lat?: Coordinate
  lng?: Coordinate
}

const metresPerDegreeOfLatitude = 111_000
/** Decreases towards the poles. This is the value for the county in the sample data. */
const metresPerDegreeOfLongitude = 96_500

/** Returns the approximate distance between two points in the same county. */
export function getDistanceInMetres(start: Point, end: Point) {
  const northSouthDistance = (Number(start.lat) - Number(end.lat)) * metresPerDegreeOfLatitude
  const eastWestDistance = (Number(start.lng) - Number(end.lng)) * metresPerDegreeOfLongitude
  return Math.hypot(northSouthDistance, eastWestDistance)
}
