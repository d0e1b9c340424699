/**
 * Builds one map tile as an SVG string from fixed longitude and latitude tables. A request is
 * checked first, then each point is projected to world pixels at its zoom and shifted by the
 * tile's corner. Small helpers turn the projected points into lines, ellipses and labels, which
 * are joined from back to front. From zoom 10 the local roads and places are drawn; below that,
 * the highways and distant cities replace them.
 */
type Point = [longitude: number, latitude: number]

/** The county as its map shows it. */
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
const roads: Point[][] = [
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
/**
 * Several ends repeat road points exactly, such as 106.53, 29.53. Move both together, or the lines
 * come apart.
 */
const lanes: Point[][] = [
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
/** Centre and half width in degrees. */
const woods: [Point, number][] = [
  [[106.525, 29.592], 0.016],
  [[106.59, 29.575], 0.012],
  [[106.46, 29.57], 0.014],
  [[106.57, 29.495], 0.018],
  [[106.65, 29.56], 0.016],
]
const villages: [Point, string, number][] = [
  [[106.551, 29.544], '青禾县', 17],
  [[106.57, 29.531], '石桥镇', 13],
  [[106.5405, 29.565], '南坡村', 13],
  [[106.505, 29.583], '白沙镇', 13],
  [[106.605, 29.6], '柳湾镇', 13],
  [[106.622, 29.522], '云顶乡', 13],
  [[106.49, 29.512], '枫木镇', 13],
]
/** What is left of all that from far away: the towns around, and the roads there. */
const far: [Point, string, number][] = [
  [[106.551, 29.544], '青禾县', 15],
  [[105.59, 30.53], '遂宁市', 15],
  [[104.07, 30.67], '成都市', 17],
  [[105.44, 28.87], '泸州市', 15],
  [[107.47, 31.21], '达州市', 15],
  [[106.63, 26.65], '贵阳市', 17],
]
/**
 * The first entry of the list must stay the county, because every highway starts there.
 */
const highways = far.slice(1).map(([town]): Point[] => [far[0]![0], town])

/** One square of 256 px of the usual web map. Whatever crosses its edge goes on in the next one. */
export function mapTile(zoom: number, column: number, row: number): string | undefined {
  // The integer check also rejects NaN, which a failed number conversion gives.
  if (![zoom, column, row].every(Number.isInteger) || zoom < 3 || zoom > 19) return undefined
  const world = 256 * 2 ** zoom
  const place = ([longitude, latitude]: Point) => {
    const angle = (latitude * Math.PI) / 180
    // At zoom 10 the world is 262144 px wide, so longitude 106.551 falls at 208660; in column 815,
    // which starts at 208640, x is 20. Results outside 0 to 256 are kept, so that lines run on to
    // the tile's edge.
    const x = ((longitude + 180) / 360) * world - column * 256
    const y = (0.5 - Math.asinh(Math.tan(angle)) / (2 * Math.PI)) * world - row * 256
    return [Math.round(x), Math.round(y)] as const
  }
  const line = (points: Point[]) => `<polyline points="${points.map((point) => place(point).join()).join(' ')}"/>`
  /** Things grow with the map, but slower than it. */
  const wide = (width: number) => Math.max(1, width * 1.5 ** (zoom - 12)).toFixed(1)
  // Widths hold for zoom 12: a width of 6 becomes 13.5 at zoom 14 and 2.7 at zoom 10.
  const strokes = (lines: Point[][], colour: string, width: number) =>
    `<g fill="none" stroke="${colour}" stroke-width="${wide(width)}" stroke-linecap="round" stroke-linejoin="round">${lines.map(line).join('')}</g>`
  const wood = ([centre, half]: [Point, number]) => {
    const [x, y] = place(centre)
    // Half width 0.016 at zoom 12 gives radii of 47 and 33 px.
    const radius = (half / 360) * world
    return `<ellipse cx="${x}" cy="${y}" rx="${radius.toFixed()}" ry="${(radius * 0.7).toFixed()}"/>`
  }
  const name = ([point, text, size]: [Point, string, number]) => {
    const [x, y] = place(point)
    // The text goes in unescaped, so names must not contain XML special characters.
    return `<circle cx="${x}" cy="${y}" r="3" fill="#fff" stroke="#8a8f96" stroke-width="2"/><text x="${x}" y="${y - 9}" font-size="${size}">${text}</text>`
  }
  const near = zoom > 9
  // Later shapes cover earlier ones, so the narrower light stroke must follow the dark one to
  // leave an outline.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256"><path fill="#f2f4ea" d="M0 0h256v256H0z"/><g fill="#d9ebcb">${woods.map(wood).join('')}</g>
${strokes([river], '#b5d9ee', 8)}${strokes(lanes, '#fff', 3)}${near ? strokes(roads, '#e9d8a6', 6) + strokes(roads, '#fff6d9', 4) : strokes(highways, '#e9d8a6', 20)}
<g text-anchor="middle" fill="#4a5058" stroke="#fff" stroke-width="3" paint-order="stroke" font-family="-apple-system,PingFang SC,Noto Sans CJK SC,Noto Sans SC,sans-serif">${(near ? villages : far).map(name).join('')}</g></svg>`
}
