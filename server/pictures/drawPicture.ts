import { renderSVG } from 'uqr'
import { appPictures } from './appPictures.ts'
import { chatEmojis } from './chatEmojis.ts'
import { drawDoor, isDoorFinish, isDoorShape } from './drawDoor.ts'
import { drawMapTile } from './drawMapTile.ts'
import { findEmojiSvg, findLineIconSvg } from './iconSets.ts'
import { tints, type Tint } from './paths.ts'

/** Width and height of the drawings in the two icon sets. */
const emojiSize = 32
const lineIconSize = 256

const fontFamily = '-apple-system,PingFang SC,Noto Sans CJK SC,Noto Sans SC,sans-serif'

const createSvg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${width} ${height}">${content}</svg>`

/** Returns an SVG gradient with a white glow at the top left. Use it as `fill="url(#ground)"`. */
function createGlowGradient(tint: Tint) {
  return `<radialGradient id="ground" cx=".35" cy=".22" r="1"><stop offset="0" stop-color="#fff"/><stop offset="1" stop-color="${tints[tint]}"/></radialGradient>`
}

const shadowGradient =
  '<radialGradient id="shadow"><stop offset="0" stop-opacity=".2"/><stop offset="1" stop-opacity="0"/></radialGradient>'

/** Dark shades of the tints, for line icons, text and dark backgrounds. */
const darkTints: Record<Tint, string> = {
  red: '#d13319',
  amber: '#96580f',
  green: '#2f7d3b',
  blue: '#2f62c4',
  teal: '#0a7a7c',
  violet: '#6b50c4',
  pink: '#b8336a',
  sand: '#7a5a2e',
}

const xmlEntities: Record<string, string> = { '<': '&lt;', '>': '&gt;', '&': '&amp;', '"': '&quot;' }

const escapeXml = (text: string) => text.replace(/[<>&"]/g, (character) => xmlEntities[character]!)

const isTint = (name: string | undefined): name is Tint => Object.hasOwn(tints, name ?? '')

/** Decodes a part of a URL. Returns an empty string if the part is invalid. */
function decodeUrlPart(part: string) {
  try {
    return decodeURIComponent(part)
  } catch {
    return ''
  }
}

/**
 * Draws the picture for a path and returns its SVG code. The path comes from a function in `paths.ts` or from the app's
 * own code. Returns undefined if no picture has this path.
 */
export function drawPicture(path: string): string | undefined {
  if (path.startsWith('/qr/')) {
    const text = decodeUrlPart(path.slice('/qr/'.length, -'.svg'.length))
    return renderSVG(text, { border: 1 })
  }
  if (path.startsWith('/emoji/')) {
    const fileName = path.slice('/emoji/'.length).replace('.png', '')
    return drawEmoji(chatEmojis[fileName] ?? '')
  }

  // All other paths look like "/pic/honey-pot.amber.svg": the kind of picture, the drawing, and the background colour.
  // Some have more parts before the drawing, such as the title of an advertisement or the position of a map tile.
  const pathWithoutExtension = (appPictures[path] ?? path).replace(/\.svg$/, '')
  const [, kind = '', ...parts] = pathWithoutExtension.split('/').map(decodeUrlPart)
  const names = (parts.pop() ?? '').split('.')
  const tint = names.length > 1 ? names.pop() : undefined
  const name = names[0]!

  if (kind === 'map') return drawMapTile(Number(parts[0]), Number(parts[1]), Number(name))
  if (kind === 'line') return drawLineIcon(name, isTint(tint) ? darkTints[tint] : '#fff')
  if (kind === 'door' && isDoorShape(name) && isDoorFinish(tint)) return createSvg(700, 700, drawDoor(name, tint))
  if (kind === 'pic' && !tint) return drawEmoji(name)
  if (!isTint(tint)) return undefined
  if (kind === 'tile') return drawIconTile(name, tint)
  if (kind === 'stamp') return drawStamp(name, tint)
  if (kind === 'paper') return drawTextPageBackground(tint)
  if (kind === 'scroll') return drawLongPoster(names, tint)
  if (isSceneName(kind)) return drawScene(scenes[kind], names, tint, parts[0] ?? '', parts[1] ?? '')
  return drawEmojiPicture(kind, name, tint)
}

/** Draws an emoji without a background. */
function drawEmoji(emojiName: string) {
  const emoji = findEmojiSvg(emojiName)
  return emoji ? createSvg(emojiSize, emojiSize, emoji) : undefined
}

/** Draws a line icon without a background. */
function drawLineIcon(iconName: string, colour: string) {
  const icon = findLineIconSvg(iconName)
  return icon ? createSvg(lineIconSize, lineIconSize, `<g color="${colour}">${icon}</g>`) : undefined
}

/** Draws a line icon on a coloured tile with round corners. */
function drawIconTile(iconName: string, tint: Tint) {
  const icon = findLineIconSvg(iconName)
  if (!icon) return undefined
  return createSvg(
    64,
    64,
    `<linearGradient id="ground" x2=".5" y2=".9"><stop offset="0" stop-color="${tints[tint]}" stop-opacity=".45"/><stop offset="1" stop-color="${tints[tint]}"/></linearGradient>
<rect width="64" height="64" rx="20" fill="url(#ground)"/><g transform="translate(13 13) scale(.148)" color="${darkTints[tint]}">${icon}</g>`,
  )
}

/** Draws a round rubber stamp. */
const drawStamp = (text: string, tint: Tint) =>
  createSvg(
    64,
    64,
    `<g transform="rotate(-18 32 32)" fill="none" stroke="${darkTints[tint]}" opacity=".75"><circle cx="32" cy="32" r="28" stroke-width="2"/><circle cx="32" cy="32" r="24" stroke-width=".8"/>
<text x="32" y="37" font-size="13" font-weight="600" text-anchor="middle" fill="${darkTints[tint]}" stroke="none" font-family="${fontFamily}">${escapeXml(text)}</text></g>`,
  )

/** Draws a light background for a page with a lot of text. */
const drawTextPageBackground = (tint: Tint) =>
  createSvg(
    375,
    500,
    `<linearGradient id="ground" x2="0" y2="1"><stop offset="0" stop-color="${tints[tint]}"/><stop offset="1" stop-color="#fff"/></linearGradient><path fill="url(#ground)" d="M0 0h375v500H0z"/>`,
  )

/** Draws a long poster with one card for each emoji. The app adds a QR code and white text below the cards. */
function drawLongPoster(emojiNames: string[], tint: Tint) {
  const emojis = emojiNames.map(findEmojiSvg)
  if (emojis.includes(undefined)) return undefined
  const cards = emojis.map((emoji, index) => {
    const cardTop = 60 + index * 400
    return `<g transform="translate(30 ${cardTop})"><rect width="315" height="360" rx="24" fill="${tints[tint]}"/><g transform="translate(61.5 84) scale(6)">${emoji}</g></g>`
  })
  return createSvg(375, 1615, `<path fill="${darkTints[tint]}" d="M0 0h375v1615H0z"/>${cards.join('')}`)
}

/** Draws an emoji on a background. `kind` is the first part of the picture's path. */
function drawEmojiPicture(kind: string, emojiName: string, tint: Tint) {
  const emoji = findEmojiSvg(emojiName)
  if (!emoji) return undefined
  switch (kind) {
    case 'pic':
      return drawProductPicture(emoji, tint)
    case 'face':
      return drawAvatar(emoji, tint)
    case 'back':
      return drawPageBackground(emoji, tint)
    case 'letter':
      return drawDarkWritingPaper(emoji, tint)
    case 'payhere':
      return drawPaymentPoster(emoji, tint)
    case 'sign':
      return drawCounterSign(emoji, tint)
    default:
      return undefined
  }
}

const drawProductPicture = (emoji: string, tint: Tint) =>
  createSvg(
    64,
    64,
    `<defs>${createGlowGradient(tint)}${shadowGradient}</defs><path fill="url(#ground)" d="M0 0h64v64H0z"/>
<ellipse cx="32" cy="52.5" rx="19" ry="4" fill="url(#shadow)"/><g transform="translate(12.5 12.5) scale(1.22)">${emoji}</g>`,
  )

const drawAvatar = (emoji: string, tint: Tint) =>
  createSvg(
    64,
    64,
    `<defs>${createGlowGradient(tint)}</defs><path fill="url(#ground)" d="M0 0h64v64H0z"/><g transform="translate(6 9) scale(1.63)">${emoji}</g>`,
  )

/** Draws the background of a whole page. The emoji is at the top, above the page's own content. */
const drawPageBackground = (emoji: string, tint: Tint) =>
  createSvg(
    375,
    812,
    `<linearGradient id="ground" x2="0" y2="1"><stop offset="0" stop-color="${tints[tint]}"/><stop offset=".3" stop-color="#f8f8f8"/></linearGradient>
<path fill="url(#ground)" d="M0 0h375v812H0z"/><g transform="translate(252 52) scale(3.25)">${emoji}</g>`,
  )

/** Draws dark writing paper for light text, with the emoji at the bottom. */
const drawDarkWritingPaper = (emoji: string, tint: Tint) =>
  createSvg(
    375,
    558,
    `<path fill="${darkTints[tint]}" d="M0 0h375v558H0z"/><rect x="10" y="10" width="355" height="538" rx="12" fill="none" stroke="#f0dbae" opacity=".6"/><g transform="translate(131.5 420) scale(3.5)">${emoji}</g>`,
  )

/** Draws a dark poster with the emoji at the top. The app adds a payment code and light text below the emoji. */
const drawPaymentPoster = (emoji: string, tint: Tint) =>
  createSvg(
    240,
    350,
    `<path fill="${darkTints[tint]}" d="M0 0h240v350H0z"/><rect x="6" y="6" width="228" height="338" rx="8" fill="none" stroke="#f0dbae" opacity=".6"/><g transform="translate(98 14) scale(1.4)">${emoji}</g>`,
  )

/** Draws a sign for a shop's counter. The app adds the shop's name and payment code to the white area. */
const drawCounterSign = (emoji: string, tint: Tint) =>
  createSvg(
    375,
    550,
    `<path fill="${darkTints[tint]}" d="M0 0h375v550H0z"/><rect x="20" y="68" width="335" height="340" rx="20" fill="#fff"/><g transform="translate(157.5 440) scale(1.9)">${emoji}</g>`,
  )

/** Layout of a picture with a title, a line of text and up to three emojis. */
interface Scene {
  size: [width: number, height: number]
  /** Left edge of the title and the text. */
  textX: number
  title: [baseline: number, fontSize: number]
  text: [baseline: number, fontSize: number]
  /** Maximum width of the title and the text, if there are emojis beside them. */
  maxTextWidth?: number
  /** Positions of the emojis. The first emoji is in front. */
  emojis: [x: number, y: number, size: number][]
}

const scenes = {
  banner: {
    size: [702, 234],
    textX: 36,
    title: [82, 44],
    text: [128, 26],
    maxTextWidth: 354,
    emojis: [
      [498, 40, 168],
      [394, 26, 172],
    ],
  },
  half: { size: [351, 117], textX: 24, title: [54, 32], text: [90, 22], emojis: [[230, 10, 98]] },
  hero: {
    size: [750, 450],
    textX: 48,
    title: [218, 60],
    text: [274, 28],
    maxTextWidth: 364,
    emojis: [
      [524, 146, 196],
      [404, 122, 200],
    ],
  },
  start: {
    size: [596, 572],
    textX: 48,
    title: [104, 64],
    text: [160, 30],
    emojis: [
      [250, 230, 280],
      [70, 210, 260],
    ],
  },
  display: {
    size: [702, 234],
    textX: 0,
    title: [0, 0],
    text: [0, 0],
    emojis: [
      [267, 34, 168],
      [72, 52, 148],
      [482, 52, 148],
    ],
  },
  flyer: {
    size: [690, 1129],
    textX: 56,
    title: [248, 72],
    text: [320, 36],
    emojis: [
      [230, 560, 400],
      [70, 420, 300],
    ],
  },
  screen: {
    size: [750, 1530],
    textX: 56,
    title: [224, 76],
    text: [300, 36],
    emojis: [
      [300, 640, 400],
      [70, 480, 320],
    ],
  },
  poster: { size: [343, 460], textX: 28, title: [74, 44], text: [118, 26], emojis: [[64, 172, 236]] },
} satisfies Record<string, Scene>

const isSceneName = (name: string): name is keyof typeof scenes => Object.hasOwn(scenes, name)

/** Estimates how many Chinese characters would be as wide as a line of text. Latin letters count as about half. */
function estimateWidthInChineseCharacters(text: string) {
  const characterWidths = [...text].map((character) => {
    const isLatin = character <= '\u00ff'
    return isLatin ? 0.58 : 1
  })
  const textWidth = characterWidths.reduce((sum, width) => sum + width, 0)
  // The caller divides by the width, so it must not be 0.
  return textWidth || 1
}

/** Draws a title, a line of text and emojis on a background with a warm light behind the emojis. */
function drawScene(scene: Scene, emojiNames: string[], tint: Tint, title: string, text: string) {
  const emojis = emojiNames.filter(Boolean).map(findEmojiSvg)
  if (emojis.includes(undefined)) return undefined
  const positionedEmojis = scene.emojis.map(
    ([x, y, size], index) =>
      `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 32 32">${emojis[index] ?? ''}</svg>`,
  )
  // SVG draws later elements in front of earlier ones.
  const emojisFromBackToFront = positionedEmojis.toReversed()

  const maxTextWidth = scene.maxTextWidth ?? scene.size[0] - 2 * scene.textX
  const drawLine = ([baseline, maxFontSize]: [number, number], fontWeight: number, line: string) => {
    const fontSize = Math.min(maxFontSize, maxTextWidth / estimateWidthInChineseCharacters(line))
    return `<text x="${scene.textX}" y="${baseline}" font-size="${fontSize}" font-weight="${fontWeight}">${escapeXml(line)}</text>`
  }
  return createSvg(
    ...scene.size,
    `<defs><linearGradient id="back" x2="1" y2=".3"><stop offset="0" stop-color="${tints[tint]}"/><stop offset="1" stop-color="#ffe9c2"/></linearGradient>
<radialGradient id="light" cx=".78" cy=".6" r=".42"><stop offset="0" stop-color="#fff6df"/><stop offset="1" stop-color="#fff6df" stop-opacity="0"/></radialGradient></defs>
<rect width="100%" height="100%" fill="url(#back)"/><rect width="100%" height="100%" fill="${darkTints[tint]}" opacity=".07"/><rect width="100%" height="100%" fill="url(#light)"/>
${emojisFromBackToFront.join('')}
<g style="fill:color-mix(in srgb,${darkTints[tint]} 60%,#2a0f08)" font-family="${fontFamily}">${drawLine(scene.title, 600, title)}${drawLine(scene.text, 400, text)}</g>`,
  )
}
