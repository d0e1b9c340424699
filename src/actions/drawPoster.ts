import { createQrMatrix } from '@/common/qr'
import { downloadFile } from '@/platform/files'
import { $showImg } from './images'

/** A hex color, or the name of a CSS variable that contains a color of the app's design. */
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
  /** Path or URL. The picture fills the area and is cropped if necessary. */
  picture: string
  /** Throw an error instead of creating the poster if the picture doesn't load. */
  required?: boolean
  /** Leave the area empty if the picture doesn't load. By default, it's filled with grey. */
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
  /**
   * Background picture. If it doesn't load, `drawPoster` throws an error, because text would be hard to read without
   * the background.
   */
  background?: string
}

/**
 * Draws a poster that users can save to their album. The poster is `width` units wide, and all positions and sizes use
 * the same unit. Throws an error if a required picture doesn't load.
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
    background ? loadCanvasImage(background) : undefined,
    ...steps.map((step) => ('picture' in step ? loadCanvasImage(step.picture) : undefined)),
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
  fillBox(context, { box: 'card', x: 0, y: 0, width, height })
  if (backgroundImage) context.drawImage(backgroundImage, 0, 0, width, height)
  steps.forEach((step, index) => {
    if ('picture' in step) drawPicture(context, step, images[index])
    else if ('box' in step) fillBox(context, step)
    else if ('frame' in step) drawOutline(context, step)
    else if ('qr' in step) drawQrCode(context, step)
    else drawText(context, step)
  })
  return new Promise((resolve, reject) => {
    const handleBlob = (blob: Blob | null) => (blob ? resolve(blob) : reject(new Error('no poster')))
    canvas.toBlob(handleBlob, 'image/jpeg', 0.95)
  })
}

/**
 * Splits text into lines of `lineLength` characters. The first line can be shorter, for example to make room for an
 * indent: `splitIntoLines(greeting, 18, 16)`.
 */
export function splitIntoLines(text: string, lineLength: number, firstLineLength = lineLength) {
  const characters = [...text]
  if (!characters.length) return []
  const lines = [characters.splice(0, firstLineLength).join('')]
  while (characters.length) lines.push(characters.splice(0, lineLength).join(''))
  return lines
}

/** Returns the value of a CSS variable, such as a color or the font of the app's design. */
const getCssVariable = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()

/** Returns a hex color unchanged. For the name of a CSS variable, returns the variable's value. */
const toCssColor = (color: Color) => (color.startsWith('#') ? color : getCssVariable(color))

/**
 * Loads a picture that can be drawn on a canvas, or returns undefined if it doesn't load. Downloads the file first,
 * because a canvas can't be exported once it contains a picture from another host.
 */
async function loadCanvasImage(path: string) {
  // On phones, downloads also work for hosts that don't allow requests from web pages.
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

/**
 * Starts a rectangular canvas path, with rounded corners if `radius` is set. The caller then fills or outlines the
 * rectangle, or clips a picture to it.
 */
function startRectanglePath(context: CanvasRenderingContext2D, { x, y, width, height, radius = 0 }: Area) {
  context.beginPath()
  context.roundRect(x, y, width, height, radius)
}

function fillBox(context: CanvasRenderingContext2D, step: BoxStep) {
  context.fillStyle = toCssColor(step.box)
  startRectanglePath(context, step)
  context.fill()
}

function drawOutline(context: CanvasRenderingContext2D, step: FrameStep) {
  context.strokeStyle = toCssColor(step.frame)
  context.lineWidth = step.line ?? 1
  startRectanglePath(context, step)
  context.stroke()
}

/**
 * Fills an area with a picture and crops the edges that don't fit. If the picture is missing, fills the area with grey.
 */
function drawPicture(context: CanvasRenderingContext2D, step: PictureStep, image: HTMLImageElement | undefined) {
  if (!image) {
    const grey = 'fill'
    if (!step.noPlaceholder) fillBox(context, { ...step, box: grey })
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
  // Draw dark squares on a light background. "card" and "ink" are the names of these colors in the app's design.
  fillBox(context, { box: 'card', x, y, width: size, height: size })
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
  const { text, x, y, size, align = 'left', color = 'ink', bold, width: maxWidth, lines: maxLines = 1 } = step
  context.font = `${bold ? 600 : 400} ${size}px ${getCssVariable('font')}`
  context.fillStyle = toCssColor(color)
  context.textAlign = align
  function fitsWidth(line: string) {
    if (!maxWidth) return true
    // Allow one extra pixel, because characters are slightly wider than their font size.
    return context.measureText(line).width <= maxWidth + 1
  }
  const lineHeight = size * 1.4
  const lines = breakTextIntoLines(text, maxLines, fitsWidth)
  lines.forEach((line, row) => context.fillText(line, x, y + row * lineHeight))
}

/**
 * Breaks Chinese text into lines that never start with a punctuation mark. If the text is too long, it ends with "…".
 */
function breakTextIntoLines(text: string, maxLines: number, fitsWidth: (line: string) => boolean) {
  const fullLines: string[] = []
  let currentLine = ''
  for (const character of text) {
    const isPunctuation = '，。、；：！？）》」”'.includes(character)
    if (isPunctuation || fitsWidth(currentLine + character)) {
      currentLine += character
    } else if (fullLines.length + 1 < maxLines) {
      fullLines.push(currentLine)
      currentLine = character
    } else {
      return [...fullLines, truncateWithEllipsis(currentLine, fitsWidth)]
    }
  }
  return [...fullLines, currentLine]
}

/** Shortens a line until it fits together with an appended "…". */
function truncateWithEllipsis(line: string, fitsWidth: (line: string) => boolean) {
  let visiblePart = line
  while (visiblePart && !fitsWidth(`${visiblePart}…`)) visiblePart = visiblePart.slice(0, -1)
  return `${visiblePart}…`
}
