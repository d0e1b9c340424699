import { $showImg } from './images'

interface ScratchOptions {
  /** Size of the card in its own units, in which touches are counted too. */
  width?: number
  height?: number
  maskColor?: string
  /** Half the side of the square that one touch counts for. */
  size?: number
  /** Share of the card that must be rubbed before the rest goes by itself. */
  scale?: number
}

interface Square {
  x1: number
  y1: number
  x2: number
  y2: number
}

/**
 * Lays a grey mask over a canvas and lets a finger rub it away; `ScratchCard.vue` puts a prize below it.
 * How much is gone is estimated from the places touched, as reading a canvas back is slow.
 */
export class ScratchCard {
  readonly width: number
  readonly height: number
  readonly maskColor: string
  readonly size: number
  readonly scale: number
  readonly r: number
  readonly totalArea: number
  readonly clearPoints: Square[] = []
  /** Enough is gone: the mask goes when the finger is lifted. */
  show = false
  private readonly pen: CanvasRenderingContext2D

  constructor(
    private readonly canvas: HTMLCanvasElement,
    options: ScratchOptions = {},
    private readonly revealed: () => void = () => {},
  ) {
    this.width = options.width || 340
    this.height = options.height || 150
    this.maskColor = options.maskColor || '#D2D2D2'
    this.size = options.size || 10
    this.scale = options.scale || 0.3
    this.r = 2 * this.size
    this.totalArea = this.width * this.height
    canvas.width = this.width * devicePixelRatio
    canvas.height = this.height * devicePixelRatio
    this.pen = canvas.getContext('2d')!
    this.pen.scale(devicePixelRatio, devicePixelRatio)
    this.drawMask()
    this.bindTouch()
  }

  private drawMask() {
    this.pen.fillStyle = this.maskColor
    this.pen.fillRect(0, 0, this.width, this.height)
    const picture = new Image()
    picture.onload = () => {
      // The finger may have been quicker: only what is left of the mask takes the picture.
      this.pen.globalCompositeOperation = 'source-atop'
      this.pen.drawImage(picture, 0, 0, this.width, this.height)
      this.pen.globalCompositeOperation = 'source-over'
    }
    picture.src = $showImg('/static/image/userModule/community/gj.png')
  }

  private bindTouch() {
    const { canvas } = this
    canvas.onpointerdown = (event) => {
      canvas.setPointerCapture?.(event.pointerId)
      this.rub(event, true)
    }
    canvas.onpointermove = (event) => {
      if (event.buttons) this.rub(event, false)
    }
    canvas.onpointerup = canvas.onpointercancel = () => this.lift()
  }

  private rub({ clientX, clientY }: PointerEvent, start: boolean) {
    const place = this.canvas.getBoundingClientRect()
    this.eraser(
      ((clientX - place.left) / place.width) * this.width,
      ((clientY - place.top) / place.height) * this.height,
      start,
    )
  }

  /** One touch at a point. Rubbing where one has rubbed before brings the end no nearer. */
  eraser(x: number, y: number, start: boolean) {
    const { size, r, clearPoints } = this
    const before = clearPoints.length
    const square = { x1: x - size, y1: y - size, x2: x + size, y2: y + size }
    const known = clearPoints.some(({ x1, y1, x2, y2 }) => x >= x1 && x <= x2 && y >= y1 && y <= y2)
    if (start) clearPoints.push(square)
    if (!known) clearPoints.push(square)
    if (before * r * r > this.scale * this.totalArea) this.show = true
    this.clearDisc(x, y)
  }

  private clearDisc(x: number, y: number) {
    for (let i = 1; i <= this.r; i++) {
      const o = this.r - i
      const h = Math.sqrt(this.r ** 2 - o ** 2)
      this.pen.clearRect(x - o, y - h, 2 * o, 2 * h)
    }
  }

  lift() {
    if (!this.show) return
    this.pen.clearRect(0, 0, this.width, this.height)
    this.revealed()
  }
}
