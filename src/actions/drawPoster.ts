import { createQrMatrix } from '@/common/qr'
import { download } from '@/platform/files'
import { $showImg } from './images'

/** A colour of the look by its name, or one that only this picture has. */
type Colour = 'ink' | 'ink-2' | 'muted' | 'main' | 'card' | 'page' | 'fill' | 'hair' | `#${string}`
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
  /** Left end, middle or right end of the line, as `align` says. */
  x: number
  /** Foot of the first line. */
  y: number
  size: number
  align?: 'left' | 'center' | 'right'
  color?: Colour
  bold?: boolean
  /** How long a line may be; what doesn't fit into `lines` of them ends in "…". */
  width?: number
  lines?: number
}

export type PosterStep =
  /**
   * A picture by its stored path or full address; it fills its place. When it doesn't come, that is grey, or as it was
   * with `free`; with `must` there is no poster.
   */
  | ({ picture: string; required?: boolean; noPlaceholder?: boolean } & Place)
  | ({ box: Colour } & Place)
  /** A box of which only the edge is drawn, `line` thick. */
  | ({ frame: Colour; line?: number } & Place)
  | { qr: string; x: number; y: number; size: number }
  | Words

interface Sheet {
  width: number
  height: number
  /** Width of the finished picture in pixels. */
  pixelWidth?: number
  /** A picture stretched over all of it. The words count on it, so without it there is no poster. */
  background?: string
}

/**
 * Draws a picture for the album, step after step, in units of its own size:
 *
 *     const poster = await drawPoster({ width: 375, height: 558, ground: '/static/image/card.png' }, [
 *       { picture: goods.cover, x: 0, y: 0, width: 240, height: 220 },
 *       { text: goods.title, x: 190, y: 250, size: 20, align: 'center', colour: '#f0dbae', strong: true },
 *       { frame: '#967bfe', line: 8, x: 51, y: 280, width: 269, height: 260 },
 *       { qr: link, x: 75, y: 300, size: 225 },
 *     ])
 */
export async function drawPoster(sheet: Sheet, steps: PosterStep[]): Promise<Blob> {
  const { width, height, pixelWidth = 960, background } = sheet
  const [below, ...pictures] = await Promise.all([
    background ? load(background) : undefined,
    ...steps.map((step) => ('picture' in step ? load(step.picture) : undefined)),
  ])
  const missing = steps.find((step, index) => 'picture' in step && step.required && !pictures[index])
  if ((background && !below) || missing) throw new Error('no poster without all of its pictures')
  const canvas = document.createElement('canvas')
  const scale = pixelWidth / width
  canvas.width = pixelWidth
  canvas.height = Math.round(height * scale)
  const pen = canvas.getContext('2d')!
  pen.scale(scale, scale)
  drawBox(pen, { box: 'card', x: 0, y: 0, width, height })
  if (below) pen.drawImage(below, 0, 0, width, height)
  steps.forEach((step, index) => {
    if ('picture' in step) drawPicture(pen, step, pictures[index])
    else if ('box' in step) drawBox(pen, step)
    else if ('frame' in step) drawFrame(pen, step)
    else if ('qr' in step) drawQr(pen, step)
    else drawText(pen, step)
  })
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('no poster'))), 'image/jpeg', 0.95),
  )
}

/** A text in lines of so many letters; the first may hold another number: `splitIntoLines(greeting, 18, 16)`. */
export function splitIntoLines(text: string, letters: number, first = letters) {
  const all = [...text]
  const lines = all.length ? [all.splice(0, first).join('')] : []
  while (all.length) lines.push(all.splice(0, letters).join(''))
  return lines
}

type Pen = CanvasRenderingContext2D

const token = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()
const paint = (colour: Colour) => (colour.startsWith('#') ? colour : token(colour))

/**
 * Drawn from a file of its own: a canvas gives away no pictures of other hosts, and on a phone only downloads
 * get those whose host gives web pages no permission.
 */
async function load(path: string) {
  const { file } = await download($showImg(path))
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

function outline(pen: Pen, { x, y, width, height, radius = 0 }: Place) {
  pen.beginPath()
  pen.roundRect(x, y, width, height, radius)
}

function drawBox(pen: Pen, step: { box: Colour } & Place) {
  pen.fillStyle = paint(step.box)
  outline(pen, step)
  pen.fill()
}

function drawFrame(pen: Pen, step: { frame: Colour; line?: number } & Place) {
  pen.strokeStyle = paint(step.frame)
  pen.lineWidth = step.line ?? 1
  outline(pen, step)
  pen.stroke()
}

function drawPicture(pen: Pen, place: Place & { noPlaceholder?: boolean }, image: HTMLImageElement | undefined) {
  if (!image) return place.noPlaceholder ? undefined : drawBox(pen, { ...place, box: 'fill' })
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
  const rows = createQrMatrix(qr)
  const side = size / rows.length
  drawBox(pen, { box: 'card', x, y, width: size, height: size })
  pen.fillStyle = token('ink')
  pen.beginPath()
  rows.forEach((row, down) =>
    row.forEach((dark, across) => dark && pen.rect(x + across * side, y + down * side, side, side)),
  )
  pen.fill()
}

function drawText(pen: Pen, { text, x, y, size, align = 'left', color = 'ink', bold, width, lines = 1 }: Words) {
  pen.font = `${bold ? 600 : 400} ${size}px ${token('font')}`
  pen.fillStyle = paint(color)
  pen.textAlign = align
  // Letters are a hair wider than their size.
  const fits = (line: string) => !width || pen.measureText(line).width <= width + 1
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
