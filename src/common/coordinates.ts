/**
 * Chinese maps lie up to 700 metres beside where satellites see a place. Phones tell and records hold the satellites'
 * coordinates; what a Chinese map shows, or a server that counts by one is told, is converted.
 */
export interface Coordinates {
  longitude: number
  latitude: number
}

const radius = 6_378_245
const flattening = 0.006693421622965943
const { PI, sin, cos, sqrt, abs } = Math

const wave = (at: number, ...parts: [height: number, length: number][]) =>
  parts.reduce((sum, [height, length]) => sum + (height * sin(at * length * PI) * 2) / 3, 0)

/** From the satellites' coordinates to those of Chinese maps. Other countries' maps have none of their own. */
export function wgs84ToGcj02({ longitude, latitude }: Coordinates): Coordinates {
  if (longitude < 72 || longitude > 137.9 || latitude < 0.8 || latitude > 55.9) return { longitude, latitude }
  const [x, y] = [longitude - 105, latitude - 35]
  const both = wave(x, [20, 6], [20, 2])
  const north = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * sqrt(abs(x)) + both
  const east = 300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * sqrt(abs(x)) + both
  const angle = (latitude / 180) * PI
  const curve = 1 - flattening * sin(angle) ** 2
  return {
    longitude:
      longitude +
      ((east + wave(x, [20, 1], [40, 1 / 3], [150, 1 / 12], [300, 1 / 30])) * 180) /
        ((radius / sqrt(curve)) * cos(angle) * PI),
    latitude:
      latitude +
      ((north + wave(y, [20, 1], [40, 1 / 3], [160, 1 / 12], [320, 1 / 30])) * 180) /
        (((radius * (1 - flattening)) / (curve * sqrt(curve))) * PI),
  }
}

/** Back again, to less than a metre. */
export function gcj02ToWgs84(point: Coordinates): Coordinates {
  let found = point
  for (let round = 0; round < 3; round++) {
    const shown = wgs84ToGcj02(found)
    found = {
      longitude: found.longitude + point.longitude - shown.longitude,
      latitude: found.latitude + point.latitude - shown.latitude,
    }
  }
  return found
}
