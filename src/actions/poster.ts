import { $showImg } from './images'
import { qrSquares } from '@/common/qr'

/** A colour of the look, by its name: `ink`, `muted`, `main`, `card`, … */
type Colour = 'ink' | 'ink-2' | 'muted' | 'main' | 'card' | 'page' | 'fill' | 'hair'
interface Place {
  x: number
  y: number
  width: number
  height: number
  /** Of the corners. */
  radius?: number
}
interface Words {
  text: string
  x: number
  /** Top of the first line. */
  y: number
  size: number
  colour?: Colour
  strong?: boolean
  /** Where a line ends; what doesn't fit into `lines` of them ends in "…". */
  width?: number
  lines?: number
}

export type PosterStep =
  /** A picture by its stored path or full address; it fills its place. */
  ({ picture: string } & Place) | ({ box: Colour } & Place) | { qr: string; x: number; y: number; size: number } | Words

/**
 * Draws a picture for the album, step after step, in units of its own size:
 *
 *     const poster = await drawPoster({ width: 240, height: 325 }, [
 *       { picture: goods.cover, x: 0, y: 0, width: 240, height: 220 },
 *       { text: goods.title, x: 16, y: 236, size: 14, width: 110, lines: 2 },
 *       { qr: link, x: 140, y: 225, size: 90 },
 *     ])
 *
 * A picture that doesn't come leaves its place grey.
 */
export async function drawPoster(size: { width: number; height: number }, steps: PosterStep[]): Promise<Blob> {
  const pictures = await Promise.all(steps.map((step) => ('picture' in step ? load(step.picture) : undefined)))
  const canvas = document.createElement('canvas')
  const scale = 960 / size.width
  canvas.width = 960
  canvas.height = Math.round(size.height * scale)
  const pen = canvas.getContext('2d')!
  pen.scale(scale, scale)
  drawBox(pen, { box: 'card', x: 0, y: 0, ...size })
  steps.forEach((step, index) => {
    if ('picture' in step) drawPicture(pen, step, pictures[index])
    else if ('box' in step) drawBox(pen, step)
    else if ('qr' in step) drawQr(pen, step)
    else drawText(pen, step)
  })
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('no poster'))), 'image/jpeg', 0.95),
  )
}

type Pen = CanvasRenderingContext2D

const token = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()

async function load(path: string) {
  const image = new Image()
  // Without it the canvas may show the picture, but not give it away.
  image.crossOrigin = 'anonymous'
  image.src = $showImg(path)
  try {
    await image.decode()
    return image
  } catch {
    return undefined
  }
}

function outline(pen: Pen, { x, y, width, height, radius = 0 }: Place) {
  pen.beginPath()
  pen.roundRect(x, y, width, height, radius)
}

function drawBox(pen: Pen, step: { box: Colour } & Place) {
  pen.fillStyle = token(step.box)
  outline(pen, step)
  pen.fill()
}

function drawPicture(pen: Pen, place: Place, image: HTMLImageElement | undefined) {
  if (!image) return drawBox(pen, { ...place, box: 'fill' })
  const { x, y, width, height } = place
  const zoom = Math.max(width / image.naturalWidth, height / image.naturalHeight)
  const [across, down] = [image.naturalWidth * zoom, image.naturalHeight * zoom]
  pen.save()
  outline(pen, place)
  pen.clip()
  pen.drawImage(image, x + (width - across) / 2, y + (height - down) / 2, across, down)
  pen.restore()
}

function drawQr(pen: Pen, { qr, x, y, size }: { qr: string; x: number; y: number; size: number }) {
  const rows = qrSquares(qr)
  const side = size / rows.length
  drawBox(pen, { box: 'card', x, y, width: size, height: size })
  pen.fillStyle = token('ink')
  pen.beginPath()
  rows.forEach((row, down) =>
    row.forEach((dark, across) => dark && pen.rect(x + across * side, y + down * side, side, side)),
  )
  pen.fill()
}

function drawText(pen: Pen, { text, x, y, size, colour = 'ink', strong, width = Infinity, lines = 1 }: Words) {
  pen.font = `${strong ? 600 : 400} ${size}px ${token('font')}`
  pen.fillStyle = token(colour)
  pen.textBaseline = 'top'
  const fits = (line: string) => pen.measureText(line).width <= width
  breakLines(text, lines, fits).forEach((line, row) => pen.fillText(line, x, y + row * size * 1.4))
}

/** Chinese breaks anywhere, but no line starts with a comma or the like. */
function breakLines(text: string, most: number, fits: (line: string) => boolean) {
  const rows = ['']
  for (const letter of text) {
    const row = rows.length - 1
    if (fits(rows[row] + letter) || '，。、；：！？）》」”'.includes(letter)) rows[row] += letter
    else if (rows.length < most) rows.push(letter)
    else {
      while (rows[row] && !fits(`${rows[row]}…`)) rows[row] = rows[row]!.slice(0, -1)
      rows[row] += '…'
      break
    }
  }
  return rows
}
