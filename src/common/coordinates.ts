/**
 * Conversion between WGS-84, the coordinates that phones report, and GCJ-02, the coordinates of maps made in China. The
 * same coordinates refer to places that are up to 700 metres apart.
 *
 * The app and the server store WGS-84 coordinates. Convert these coordinates before passing them to a Chinese map or to
 * a server that expects GCJ-02.
 */
export interface Coordinates {
  longitude: number
  latitude: number
}

const earthRadius = 6_378_245
const earthEccentricitySquared = 0.006693421622965943
const { PI, sin, cos, sqrt, abs } = Math

/** Adds up the sine waves that make the offset between WGS-84 and GCJ-02 irregular. */
const sumWaves = (position: number, ...waves: [amplitude: number, frequency: number][]) =>
  waves.reduce((sum, [amplitude, frequency]) => sum + (amplitude * sin(position * frequency * PI) * 2) / 3, 0)

/** Converts coordinates for use on a Chinese map. Places outside China keep their coordinates. */
export function wgs84ToGcj02({ longitude, latitude }: Coordinates): Coordinates {
  const isOutsideChina = longitude < 72 || longitude > 137.9 || latitude < 0.8 || latitude > 55.9
  if (isOutsideChina) return { longitude, latitude }

  // This formula and its constants are the published approximation of GCJ-02. The offsets are in metres.
  const [x, y] = [longitude - 105, latitude - 35]
  const sharedWaves = sumWaves(x, [20, 6], [20, 2])
  const metresNorth = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * sqrt(abs(x)) + sharedWaves
  const metresEast = 300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * sqrt(abs(x)) + sharedWaves
  const latitudeAngle = (latitude / 180) * PI
  const curvature = 1 - earthEccentricitySquared * sin(latitudeAngle) ** 2
  return {
    longitude:
      longitude +
      ((metresEast + sumWaves(x, [20, 1], [40, 1 / 3], [150, 1 / 12], [300, 1 / 30])) * 180) /
        ((earthRadius / sqrt(curvature)) * cos(latitudeAngle) * PI),
    latitude:
      latitude +
      ((metresNorth + sumWaves(y, [20, 1], [40, 1 / 3], [160, 1 / 12], [320, 1 / 30])) * 180) /
        (((earthRadius * (1 - earthEccentricitySquared)) / (curvature * sqrt(curvature))) * PI),
  }
}

/** Converts coordinates from a Chinese map to the coordinates that phones report, accurate to within a metre. */
export function gcj02ToWgs84(mapPoint: Coordinates): Coordinates {
  // There is no reverse formula, so approach the original point step by step.
  let estimate = mapPoint
  for (let step = 0; step < 3; step++) {
    const converted = wgs84ToGcj02(estimate)
    estimate = {
      longitude: estimate.longitude + mapPoint.longitude - converted.longitude,
      latitude: estimate.latitude + mapPoint.latitude - converted.latitude,
    }
  }
  return estimate
}
