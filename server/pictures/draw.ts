/*
 * Turns the path of a picture into SVG text. `draw` takes the path apart into a kind, optional
 * words, names and a tint, and passes them to the function for that kind. These functions look up
 * drawings or line icons by name, then scale and place them on a ground coloured from `tints` or
 * `inks`. If a name has no drawing, the empty result of the lookup passes back through `draw`
 * instead of a picture. Nothing is kept between calls.
 */
import { renderSVG } from 'uqr'
import { doorIn, isFinish, isShape } from './doors.ts'
import { drawing, lineIcon } from './drawings.ts'
import { emoji } from './emoji.ts'
import { mapTile } from './map.ts'
import { fixed } from './fixed.ts'
import { tints, type Tint } from './paths.ts'

/**
 * Inserts `content` as it is, so words from a path must go through `escape` first.
 */
const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${width} ${height}">${content}</svg>`

/**
 * The gradient works only together with a shape filled with `url(#ground)`. Several functions
 * below define their own gradient with this ID, so use one of them per picture.
 */
const ground = (tint: Tint) =>
  `<radialGradient id="ground" cx=".35" cy=".22" r="1"><stop offset="0" stop-color="#fff"/><stop offset="1" stop-color="${tints[tint]}"/></radialGradient>`
const shadow =
  '<radialGradient id="shadow"><stop offset="0" stop-opacity=".2"/><stop offset="1" stop-opacity="0"/></radialGradient>'

/** Accents of the app's areas, for the icons on tiles; the others are dark shades of the same kind. */
const inks: Record<Tint, string> = {
  red: '#d13319',
  amber: '#96580f',
  green: '#2f7d3b',
  blue: '#2f62c4',
  teal: '#0a7a7c',
  violet: '#6b50c4',
  pink: '#b8336a',
  sand: '#7a5a2e',
}

/**
 * Replaces all signs in a single pass, so the ampersands of the new entities aren't escaped again.
 * Apostrophes stay, so don't put the result in a single-quoted attribute.
 */
const escape = (text: string) =>
  text.replace(/[<>&"]/g, (sign) => ({ '<': '&lt;', '>': '&gt;', '&': '&amp;', '"': '&quot;' })[sign]!)

const isTint = (name: string | undefined): name is Tint => Object.hasOwn(tints, name ?? '')

/** A broken address names no picture. */
function decoded(part: string) {
  // `decodeURIComponent` throws an error for malformed input such as `%zz`. Without the `catch`,
  // one bad part would make `draw` throw.
  try {
    return decodeURIComponent(part)
  } catch {
    return ''
  }
}

/** Draws what a stored path names; nothing when there is no such drawing or ground. */
export function draw(path: string): string | undefined {
  // Comes before the split below, because the content of a code may contain slashes and dots. The
  // last four characters are cut off unchecked, so the path must end in `.svg`.
  if (path.startsWith('/qr/')) return renderSVG(decoded(path.slice('/qr/'.length, -'.svg'.length)), { border: 1 })
  if (path.startsWith('/emoji/')) return cutOut(emoji[path.slice('/emoji/'.length).replace('.png', '')] ?? '')
  // Splits before decoding, so an encoded slash in a title doesn't start a new part. For example,
  // `/banner/Sale/Today/a.b.red.svg` gives the kind `banner`, the words `Sale` and `Today`, the
  // names `a` and `b`, and the tint `red`.
  const [, kind, ...rest] = (fixed[path] ?? path)
    .replace(/\.svg$/, '')
    .split('/')
    .map(decoded)
  // Dots are split after decoding, so even an encoded dot separates names.
  const names = (rest.pop() ?? '').split('.')
  // A single name is never taken for a tint. For doors, this last piece is the finish instead.
  const tint = names.length > 1 ? names.pop() : undefined
  // Must stay above the `isTint` check, which turns away paths without a tint.
  if (kind === 'pic' && !tint) return cutOut(names[0]!)
  // For a path that ends in `7.png`, `png` has been split off as the tint, so `names[0]` is just
  // the number.
  if (kind === 'map') return mapTile(Number(rest[0]), Number(rest[1]), Number(names[0]))
  if (kind === 'line') return lineOf(names[0]!, isTint(tint) ? inks[tint] : '#fff')
  if (kind === 'door' && isShape(names[0]) && isFinish(tint)) return svg(700, 700, doorIn(names[0], tint))
  // Everything below needs a tint. Kinds that can do without one, or that use another word in its
  // place, belong above.
  if (!isTint(tint)) return undefined
  if (kind === 'pic') return picture(names[0]!, tint)
  if (kind === 'face') return portrait(names[0]!, tint)
  if (kind === 'tile') return tileOf(names[0]!, tint)
  if (kind === 'back') return backOf(names[0]!, tint)
  if (kind === 'paper') return paperOf(tint)
  if (kind === 'letter') return letterOf(names[0]!, tint)
  if (kind === 'payhere') return payHereOf(names[0]!, tint)
  if (kind === 'sign') return signOf(names[0]!, tint)
  if (kind === 'scroll') return scrollOf(names, tint)
  if (kind === 'stamp') return stampOf(names[0]!, tint)
  // Comes last, so a scene named like one of the kinds above would never be drawn.
  if (kind && isScene(kind)) return sceneOf(scenes[kind], names, tint, rest[0] ?? '', rest[1] ?? '')
  return undefined
}

function cutOut(name: string) {
  const body = drawing(name)
  return body && svg(32, 32, body)
}

function picture(name: string, tint: Tint) {
  // Drawings are 32 units wide. Scaled by 1.22, they take about 39 of the 64 units, and the offset
  // of 12.5 centres them. The shadow is painted first, so the drawing stands on it.
  const body = drawing(name)
  return (
    body &&
    svg(
      64,
      64,
      `<defs>${ground(tint)}${shadow}</defs><path fill="url(#ground)" d="M0 0h64v64H0z"/>
<ellipse cx="32" cy="52.5" rx="19" ry="4" fill="url(#shadow)"/><g transform="translate(12.5 12.5) scale(1.22)">${body}</g>`,
    )
  )
}

function portrait(name: string, tint: Tint) {
  const body = drawing(name)
  return (
    body &&
    svg(
      64,
      64,
      `<defs>${ground(tint)}</defs><path fill="url(#ground)" d="M0 0h64v64H0z"/><g transform="translate(6 9) scale(1.63)">${body}</g>`,
    )
  )
}

function tileOf(name: string, tint: Tint) {
  // Line icons measure 256 units, so a scale of .148 makes them about 38 wide. They get their ink
  // through `color`, which affects only parts drawn in `currentColor`.
  const body = lineIcon(name)
  return (
    body &&
    svg(
      64,
      64,
      `<linearGradient id="ground" x2=".5" y2=".9"><stop offset="0" stop-color="${tints[tint]}" stop-opacity=".45"/><stop offset="1" stop-color="${tints[tint]}"/></linearGradient>
<rect width="64" height="64" rx="20" fill="url(#ground)"/><g transform="translate(13 13) scale(.148)" color="${inks[tint]}">${body}</g>`,
    )
  )
}

/** Lies behind a whole page, whose own things begin below the drawing. */
function backOf(name: string, tint: Tint) {
  // The tint fades out at 30% of the height, about 244 units down. The drawing ends above that, at
  // 52 + 32 × 3.25 = 156.
  const body = drawing(name)
  return (
    body &&
    svg(
      375,
      812,
      `<linearGradient id="ground" x2="0" y2="1"><stop offset="0" stop-color="${tints[tint]}"/><stop offset=".3" stop-color="#f8f8f8"/></linearGradient>
<path fill="url(#ground)" d="M0 0h375v812H0z"/><g transform="translate(252 52) scale(3.25)">${body}</g>`,
    )
  )
}

/** Light paper for a long text. */
const paperOf = (tint: Tint) =>
  svg(
    375,
    500,
    `<linearGradient id="ground" x2="0" y2="1"><stop offset="0" stop-color="${tints[tint]}"/><stop offset="1" stop-color="#fff"/></linearGradient><path fill="url(#ground)" d="M0 0h375v500H0z"/>`,
  )

/** Dark paper for light words, with the drawing at its foot. */
function letterOf(name: string, tint: Tint) {
  // The drawing is 32 × 3.5 = 112 wide, and (375 − 112) / 2 = 131.5 centres it.
  const body = drawing(name)
  return (
    body &&
    svg(
      375,
      558,
      `<path fill="${inks[tint]}" d="M0 0h375v558H0z"/><rect x="10" y="10" width="355" height="538" rx="12" fill="none" stroke="#f0dbae" opacity=".6"/><g transform="translate(131.5 420) scale(3.5)">${body}</g>`,
    )
  )
}

/** Dark paper with the drawing at its head, and room for a code and light words below it. */
function payHereOf(name: string, tint: Tint) {
  const body = drawing(name)
  return (
    body &&
    svg(
      240,
      350,
      `<path fill="${inks[tint]}" d="M0 0h240v350H0z"/><rect x="6" y="6" width="228" height="338" rx="8" fill="none" stroke="#f0dbae" opacity=".6"/><g transform="translate(98 14) scale(1.4)">${body}</g>`,
    )
  )
}

/** Stands on a shop's counter, with white paper for a name and a code. */
function signOf(name: string, tint: Tint) {
  const body = drawing(name)
  return (
    body &&
    svg(
      375,
      550,
      `<path fill="${inks[tint]}" d="M0 0h375v550H0z"/><rect x="20" y="68" width="335" height="340" rx="20" fill="#fff"/><g transform="translate(157.5 440) scale(1.9)">${body}</g>`,
    )
  )
}

/** Long dark paper with a card for each of three drawings; below them is room for a code and white words. */
function scrollOf(names: string[], tint: Tint) {
  // Cards start at 60, 460 and 860, and the third ends at 1220. The number of names isn't checked:
  // a fourth card would cover the room for the code.
  const bodies = names.map(drawing)
  if (bodies.includes(undefined)) return undefined
  const cards = bodies.map(
    (body, at) =>
      `<g transform="translate(30 ${60 + at * 400})"><rect width="315" height="360" rx="24" fill="${tints[tint]}"/><g transform="translate(61.5 84) scale(6)">${body}</g></g>`,
  )
  return svg(375, 1615, `<path fill="${inks[tint]}" d="M0 0h375v1615H0z"/>${cards.join('')}`)
}

/**
 * The words aren't looked up, so any text works up to its first dot. The font size is fixed: three
 * Chinese characters take about 39 of the 48 units across the inner circle.
 */
function stampOf(words: string, tint: Tint) {
  return svg(
    64,
    64,
    `<g transform="rotate(-18 32 32)" fill="none" stroke="${inks[tint]}" opacity=".75"><circle cx="32" cy="32" r="28" stroke-width="2"/><circle cx="32" cy="32" r="24" stroke-width=".8"/>
<text x="32" y="37" font-size="13" font-weight="600" text-anchor="middle" fill="${inks[tint]}" stroke="none" font-family="-apple-system,PingFang SC,Noto Sans CJK SC,Noto Sans SC,sans-serif">${escape(words)}</text></g>`,
  )
}

function lineOf(name: string, ink: string) {
  const body = lineIcon(name)
  return body && svg(256, 256, `<g color="${ink}">${body}</g>`)
}

interface Scene {
  size: [width: number, height: number]
  /** Left edge of the words, then base line and size of each. */
  x: number
  /**
   * The size is an upper limit, because `sceneOf` shrinks long words.
   */
  title: [y: number, size: number]
  text: [y: number, size: number]
  /** How wide the words may be where the drawings stand beside them. */
  room?: number
  /** Left, top and size of the drawings, the front one first. */
  places: [x: number, y: number, size: number][]
}

/**
 * In `display`, the words have size 0 and stay invisible, so only the drawings show.
 */
const scenes = {
  banner: {
    size: [702, 234],
    x: 36,
    title: [82, 44],
    text: [128, 26],
    room: 354,
    places: [
      [498, 40, 168],
      [394, 26, 172],
    ],
  },
  half: { size: [351, 117], x: 24, title: [54, 32], text: [90, 22], places: [[230, 10, 98]] },
  hero: {
    size: [750, 450],
    x: 48,
    title: [218, 60],
    text: [274, 28],
    room: 364,
    places: [
      [524, 146, 196],
      [404, 122, 200],
    ],
  },
  start: {
    size: [596, 572],
    x: 48,
    title: [104, 64],
    text: [160, 30],
    places: [
      [250, 230, 280],
      [70, 210, 260],
    ],
  },
  display: {
    size: [702, 234],
    x: 0,
    title: [0, 0],
    text: [0, 0],
    places: [
      [267, 34, 168],
      [72, 52, 148],
      [482, 52, 148],
    ],
  },
  flyer: {
    size: [690, 1129],
    x: 56,
    title: [248, 72],
    text: [320, 36],
    places: [
      [230, 560, 400],
      [70, 420, 300],
    ],
  },
  screen: {
    size: [750, 1530],
    x: 56,
    title: [224, 76],
    text: [300, 36],
    places: [
      [300, 640, 400],
      [70, 480, 320],
    ],
  },
  poster: { size: [343, 460], x: 28, title: [74, 44], text: [118, 26], places: [[64, 172, 236]] },
} satisfies Record<string, Scene>
const isScene = (kind: string): kind is keyof typeof scenes => Object.hasOwn(scenes, kind)

/** Of a line, in signs: letters and figures take little more than half of one. */
const widthOf = (words: string) => [...words].reduce((sum, sign) => sum + (sign > '\u00ff' ? 1 : 0.58), 0) || 1

/** Words on warm paper in the colour of the tint, with light where the drawings stand. */
function sceneOf(scene: Scene, names: string[], tint: Tint, title: string, text: string) {
  // Empty names are dropped, so a scene can have words alone. An unknown name, however, cancels
  // the whole scene.
  const bodies = names.filter(Boolean).map(drawing)
  if (bodies.includes(undefined)) return undefined
  // Drawings are matched to places first and reversed afterwards, so that the front one is painted
  // last. Drawings without a place are left out, and places without a drawing stay empty.
  const things = scene.places
    .map(
      ([x, y, size], index) =>
        `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 32 32">${bodies[index] ?? ''}</svg>`,
    )
    .reverse()
  // Without `room`, the words get the full width minus a margin of `x` on both sides, such as 690
  // − 2 × 56 = 578 for `flyer`.
  const room = scene.room ?? scene.size[0] - 2 * scene.x
  // Shrinks a line that is too wide. In a `banner` with a room of 354, a title of ten Chinese
  // characters gets 354 / 10 = 35.4 instead of 44, while six characters keep 44. `widthOf` returns
  // 1 for no words, which prevents a division by zero.
  const line = ([y, size]: [number, number], weight: number, words: string) =>
    `<text x="${scene.x}" y="${y}" font-size="${Math.min(size, room / widthOf(words))}" font-weight="${weight}">${escape(words)}</text>`
  return svg(
    ...scene.size,
    `<defs><linearGradient id="back" x2="1" y2=".3"><stop offset="0" stop-color="${tints[tint]}"/><stop offset="1" stop-color="#ffe9c2"/></linearGradient>
<radialGradient id="light" cx=".78" cy=".6" r=".42"><stop offset="0" stop-color="#fff6df"/><stop offset="1" stop-color="#fff6df" stop-opacity="0"/></radialGradient></defs>
<rect width="100%" height="100%" fill="url(#back)"/><rect width="100%" height="100%" fill="${inks[tint]}" opacity=".07"/><rect width="100%" height="100%" fill="url(#light)"/>
${things.join('')}
<g style="fill:color-mix(in srgb,${inks[tint]} 60%,#2a0f08)" font-family="-apple-system,PingFang SC,Noto Sans CJK SC,Noto Sans SC,sans-serif">${line(scene.title, 600, title)}${line(scene.text, 400, text)}</g>`,
  )
}
