import { createQrMatrix } from '@/common/qr'
import { downloadFile } from '@/platform/files'
import { $showImg } from './images'

/** A color from the app's design, or a hex color that only this poster uses. */
type Color = 'ink' | 'ink-2' | 'muted' | 'main' | 'card' | 'page' | 'fill' | 'hair' | `#${string}`

interface Area {
  x: number
  y: number
  width: number
  height: number
  /** Corner radius. */
  radius?: number
}

interface PictureStep extends Area {
  /** Stored path or URL. The picture is cropped to fill the area. */
  picture: string
  /** Create no poster at all if the picture doesn't load. */
  required?: boolean
  /** Draw nothing if the picture doesn't load. By default, the area is filled with grey. */
  noPlaceholder?: boolean
}

interface BoxStep extends Area {
  /** Fill color. */
  box: Color
}

interface FrameStep extends Area {
  /** Color of the outline. */
  frame: Color
  /** Width of the outline. */
  line?: number
}

interface QrStep {
  /** Text to encode. */
  qr: string
  x: number
  y: number
  size: number
}

interface TextStep {
  text: string
  /** Position of the text's left end, center or right end, depending on `align`. */
  x: number
  /** Position of the first line's baseline. */
  y: number
  size: number
  align?: 'left' | 'center' | 'right'
  color?: Color
  bold?: boolean
  /** Maximum width of a line. */
  width?: number
  /** Maximum number of lines. Longer text ends with "…". */
  lines?: number
}

export type PosterStep = PictureStep | BoxStep | FrameStep | QrStep | TextStep

interface PosterOptions {
  width: number
  height: number
  /** Width of the finished picture in pixels. */
  pixelWidth?: number
  /** Picture behind everything else. Always required, because the text would be hard to read without it. */
  background?: string
}

/**
 * Draws a poster that users can save to their album. All positions and sizes are relative to `width`, whatever
 * `pixelWidth` is. Throws an error if a required picture doesn't load.
 *
 *     const poster = await drawPoster({ width: 375, height: 558, background: '/static/image/card.png' }, [
 *       { picture: product.cover, x: 0, y: 0, width: 240, height: 220 },
 *       { text: product.title, x: 190, y: 250, size: 20, align: 'center', color: '#f0dbae', bold: true },
 *       { frame: '#967bfe', line: 8, x: 51, y: 280, width: 269, height: 260 },
 *       { qr: link, x: 75, y: 300, size: 225 },
 *     ])
 */
export async function drawPoster(options: PosterOptions, steps: PosterStep[]): Promise<Blob> {
  const { width, height, pixelWidth = 960, background } = options
  const [backgroundImage, ...images] = await Promise.all([
    background ? loadImage(background) : undefined,
    ...steps.map((step) => ('picture' in step ? loadImage(step.picture) : undefined)),
  ])
  const isBackgroundMissing = background && !backgroundImage
  const isPictureMissing = steps.some((step, index) => 'picture' in step && step.required && !images[index])
  if (isBackgroundMissing || isPictureMissing) throw new Error('no poster without all of its pictures')

  const canvas = document.createElement('canvas')
  const scale = pixelWidth / width
  canvas.width = pixelWidth
  canvas.height = Math.round(height * scale)
  const context = canvas.getContext('2d')!
  context.scale(scale, scale)
  drawBox(context, { box: 'card', x: 0, y: 0, width, height })
  if (backgroundImage) context.drawImage(backgroundImage, 0, 0, width, height)
  steps.forEach((step, index) => {
    if ('picture' in step) drawPicture(context, step, images[index])
    else if ('box' in step) drawBox(context, step)
    else if ('frame' in step) drawFrame(context, step)
    else if ('qr' in step) drawQrCode(context, step)
    else drawText(context, step)
  })
  return new Promise((resolve, reject) => {
    const handleBlob = (blob: Blob | null) => (blob ? resolve(blob) : reject(new Error('no poster')))
    canvas.toBlob(handleBlob, 'image/jpeg', 0.95)
  })
}

/**
 * Splits a text into lines of equal length. The first line can have another length: `splitIntoLines(greeting, 18, 16)`.
 */
export function splitIntoLines(text: string, lineLength: number, firstLineLength = lineLength) {
  const characters = [...text]
  if (!characters.length) return []
  const lines = [characters.splice(0, firstLineLength).join('')]
  while (characters.length) lines.push(characters.splice(0, lineLength).join(''))
  return lines
}

/** Returns the value of a CSS variable, which may be a color or font of the app's design. */
const getCssVariable = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()

const toCssColor = (color: Color) => (color.startsWith('#') ? color : getCssVariable(color))

/**
 * Loads a picture through a downloaded file instead of its URL. A canvas with pictures from another host can't be
 * exported. On phones, downloads also work for hosts that don't allow requests from web pages.
 */
async function loadImage(path: string) {
  const { file } = await downloadFile($showImg(path))
  if (!file) return undefined
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await image.decode()
    return image
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(image.src)
  }
}

function startRectanglePath(context: CanvasRenderingContext2D, { x, y, width, height, radius = 0 }: Area) {
  context.beginPath()
  context.roundRect(x, y, width, height, radius)
}

function drawBox(context: CanvasRenderingContext2D, step: BoxStep) {
  context.fillStyle = toCssColor(step.box)
  startRectanglePath(context, step)
  context.fill()
}

function drawFrame(context: CanvasRenderingContext2D, step: FrameStep) {
  context.strokeStyle = toCssColor(step.frame)
  context.lineWidth = step.line ?? 1
  startRectanglePath(context, step)
  context.stroke()
}

/** Draws a picture in the middle of its area and crops whatever doesn't fit. */
function drawPicture(context: CanvasRenderingContext2D, step: PictureStep, image: HTMLImageElement | undefined) {
  if (!image) {
    if (!step.noPlaceholder) drawBox(context, { ...step, box: 'fill' })
    return
  }
  const { x, y, width, height } = step
  const scale = Math.max(width / image.naturalWidth, height / image.naturalHeight)
  const imageWidth = image.naturalWidth * scale
  const imageHeight = image.naturalHeight * scale
  context.save()
  startRectanglePath(context, step)
  context.clip()
  context.drawImage(image, x + (width - imageWidth) / 2, y + (height - imageHeight) / 2, imageWidth, imageHeight)
  context.restore()
}

function drawQrCode(context: CanvasRenderingContext2D, { qr, x, y, size }: QrStep) {
  const rows = createQrMatrix(qr)
  const squareSize = size / rows.length
  drawBox(context, { box: 'card', x, y, width: size, height: size })
  context.fillStyle = getCssVariable('ink')
  context.beginPath()
  rows.forEach((row, rowIndex) => {
    row.forEach((isDark, columnIndex) => {
      if (isDark) context.rect(x + columnIndex * squareSize, y + rowIndex * squareSize, squareSize, squareSize)
    })
  })
  context.fill()
}

function drawText(context: CanvasRenderingContext2D, step: TextStep) {
  const { text, x, y, size, align = 'left', color = 'ink', bold, width, lines = 1 } = step
  context.font = `${bold ? 600 : 400} ${size}px ${getCssVariable('font')}`
  context.fillStyle = toCssColor(color)
  context.textAlign = align
  // Allow one more pixel, because characters are slightly wider than their font size.
  const fits = (line: string) => !width || context.measureText(line).width <= width + 1
  const lineHeight = size * 1.4
  breakTextIntoLines(text, lines, fits).forEach((line, row) => context.fillText(line, x, y + row * lineHeight))
}

/** Breaks Chinese text into lines. It can be broken anywhere, except before punctuation marks. */
function breakTextIntoLines(text: string, maxLines: number, fits: (line: string) => boolean) {
  const lines = ['']
  for (const character of text) {
    const last = lines.length - 1
    const isPunctuation = '，。、；：！？）》」”'.includes(character)
    if (isPunctuation || fits(lines[last] + character)) {
      lines[last] += character
    } else if (lines.length < maxLines) {
      lines.push(character)
    } else {
      lines[last] = truncateLine(lines[last]!, fits)
      break
    }
  }
  return lines
}

/** Removes characters from the end of a line until it fits with "…" behind it. */
function truncateLine(line: string, fits: (line: string) => boolean) {
  let start = line
  while (start && !fits(`${start}…`)) start = start.slice(0, -1)
  return `${start}…`
}
