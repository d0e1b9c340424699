// Draws a map of the fictional county in the sample data.

type Point = [longitude: number, latitude: number]

const river: Point[] = [
  [106.43, 29.62],
  [106.47, 29.6],
  [106.49, 29.575],
  [106.53, 29.57],
  [106.548, 29.556],
  [106.561, 29.54],
  [106.585, 29.532],
  [106.6, 29.505],
  [106.64, 29.495],
  [106.69, 29.47],
]
const mainRoads: Point[][] = [
  [
    [106.42, 29.53],
    [106.49, 29.512],
    [106.53, 29.53],
    [106.551, 29.544],
    [106.575, 29.562],
    [106.605, 29.6],
    [106.66, 29.63],
  ],
  [
    [106.5, 29.64],
    [106.505, 29.583],
    [106.551, 29.544],
    [106.57, 29.531],
    [106.622, 29.522],
    [106.69, 29.53],
  ],
]
const sideRoads: Point[][] = [
  [
    [106.551, 29.544],
    [106.5555, 29.549],
    [106.5405, 29.565],
    [106.52, 29.6],
  ],
  [
    [106.53, 29.53],
    [106.545, 29.5],
    [106.56, 29.47],
  ],
  [
    [106.605, 29.6],
    [106.622, 29.56],
    [106.622, 29.522],
  ],
  [
    [106.505, 29.583],
    [106.47, 29.55],
    [106.49, 29.512],
  ],
]
const forests: [centre: Point, radiusInDegrees: number][] = [
  [[106.525, 29.592], 0.016],
  [[106.59, 29.575], 0.012],
  [[106.46, 29.57], 0.014],
  [[106.57, 29.495], 0.018],
  [[106.65, 29.56], 0.016],
]
type Place = [position: Point, name: string, fontSize: number]
const localPlaces: Place[] = [
  [[106.551, 29.544], '青禾县', 17],
  [[106.57, 29.531], '石桥镇', 13],
  [[106.5405, 29.565], '南坡村', 13],
  [[106.505, 29.583], '白沙镇', 13],
  [[106.605, 29.6], '柳湾镇', 13],
  [[106.622, 29.522], '云顶乡', 13],
  [[106.49, 29.512], '枫木镇', 13],
]
/** The county and the cities around it. The map shows them when the user zooms out. */
const distantPlaces: Place[] = [
  [[106.551, 29.544], '青禾县', 15],
  [[105.59, 30.53], '遂宁市', 15],
  [[104.07, 30.67], '成都市', 17],
  [[105.44, 28.87], '泸州市', 15],
  [[107.47, 31.21], '达州市', 15],
  [[106.63, 26.65], '贵阳市', 17],
]
const [county, ...cities] = distantPlaces
/** Straight lines from the county to each city. */
const highways = cities.map(([cityPosition]): Point[] => [county![0], cityPosition])

/**
 * Draws a map tile of 256 by 256 pixels. Tiles are numbered in the same way as in other web maps. Returns undefined if
 * there is no tile with these numbers.
 */
export function drawMapTile(zoom: number, column: number, row: number): string | undefined {
  const isValidTile = [zoom, column, row].every(Number.isInteger) && zoom >= 3 && zoom <= 19
  if (!isValidTile) return undefined
  const worldSize = 256 * 2 ** zoom

  /** Converts coordinates to a pixel in this tile. Uses the Web Mercator projection, like other web maps. */
  const toPixels = ([longitude, latitude]: Point) => {
    const latitudeInRadians = (latitude * Math.PI) / 180
    const x = ((longitude + 180) / 360) * worldSize - column * 256
    const y = (0.5 - Math.asinh(Math.tan(latitudeInRadians)) / (2 * Math.PI)) * worldSize - row * 256
    return [Math.round(x), Math.round(y)] as const
  }
  const drawLine = (points: Point[]) =>
    `<polyline points="${points.map((point) => toPixels(point).join()).join(' ')}"/>`
  const drawLines = (lines: Point[][], colour: string, widthAtZoom12: number) => {
    // When the user zooms in, lines get wider, but more slowly than the map.
    const width = Math.max(1, widthAtZoom12 * 1.5 ** (zoom - 12)).toFixed(1)
    return `<g fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round">${lines.map(drawLine).join('')}</g>`
  }
  const drawForest = ([centre, radiusInDegrees]: [Point, number]) => {
    const [x, y] = toPixels(centre)
    const radius = (radiusInDegrees / 360) * worldSize
    return `<ellipse cx="${x}" cy="${y}" rx="${radius.toFixed()}" ry="${(radius * 0.7).toFixed()}"/>`
  }
  const drawPlace = ([position, name, fontSize]: Place) => {
    const [x, y] = toPixels(position)
    return `<circle cx="${x}" cy="${y}" r="3" fill="#fff" stroke="#8a8f96" stroke-width="2"/><text x="${x}" y="${y - 9}" font-size="${fontSize}">${name}</text>`
  }

  const showsCountyDetails = zoom > 9
  // Draw each main road twice: a wide dark line, and a narrower light line on top. This gives the road an outline.
  const roads = showsCountyDetails
    ? drawLines(mainRoads, '#e9d8a6', 6) + drawLines(mainRoads, '#fff6d9', 4)
    : drawLines(highways, '#e9d8a6', 20)
  const places = showsCountyDetails ? localPlaces : distantPlaces
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256"><path fill="#f2f4ea" d="M0 0h256v256H0z"/><g fill="#d9ebcb">${forests.map(drawForest).join('')}</g>
${drawLines([river], '#b5d9ee', 8)}${drawLines(sideRoads, '#fff', 3)}${roads}
<g text-anchor="middle" fill="#4a5058" stroke="#fff" stroke-width="3" paint-order="stroke" font-family="-apple-system,PingFang SC,Noto Sans CJK SC,Noto Sans SC,sans-serif">${places.map(drawPlace).join('')}</g></svg>`
}
