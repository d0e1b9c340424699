import { $showImg } from './images'

interface ScratchOptions {
  /**
   * Width and height of the card. All other sizes are relative to these values, regardless of the card's size on the
   * screen.
   */
  width?: number
  height?: number
  maskColor?: string
  /** Half the side length of the square that counts as scratched after a touch. */
  size?: number
  /** Share of the card that the user must scratch before the rest of the mask disappears, from 0 to 1. */
  scale?: number
}

/** An area that the user has scratched. */
interface Square {
  x1: number
  y1: number
  x2: number
  y2: number
}

/**
 * Covers a canvas with a grey mask that the user can scratch off with a finger. `ScratchCard.vue` shows a prize below
 * the mask. The scratched area is estimated from the touch positions, because reading the pixels of a canvas is slow.
 */
export class ScratchCard {
  readonly width: number
  readonly height: number
  readonly maskColor: string
  readonly size: number
  readonly scale: number
  /** Side length of the squares in `clearPoints`, and radius of the hole that each touch leaves in the mask. */
  readonly r: number
  readonly totalArea: number
  readonly clearPoints: Square[] = []
  /** Whether the user has scratched enough. If so, the mask disappears as soon as the user lifts the finger. */
  show = false
  private readonly context: CanvasRenderingContext2D

  constructor(
    private readonly canvas: HTMLCanvasElement,
    options: ScratchOptions = {},
    private readonly onReveal: () => void = () => {},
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
    this.context = canvas.getContext('2d')!
    this.context.scale(devicePixelRatio, devicePixelRatio)
    this.drawMask()
    this.listenForTouches()
  }

  private drawMask() {
    const { context, width, height } = this
    context.fillStyle = this.maskColor
    context.fillRect(0, 0, width, height)
    const picture = new Image()
    picture.onload = () => {
      // The user may have started scratching already, so only draw the picture where the mask still exists.
      context.globalCompositeOperation = 'source-atop'
      context.drawImage(picture, 0, 0, width, height)
      context.globalCompositeOperation = 'source-over'
    }
    picture.src = $showImg('/static/image/userModule/community/gj.png')
  }

  private listenForTouches() {
    const { canvas } = this
    canvas.onpointerdown = (event) => {
      canvas.setPointerCapture?.(event.pointerId)
      this.scratchAtPointer(event, true)
    }
    canvas.onpointermove = (event) => {
      const isPressed = event.buttons > 0
      if (isPressed) this.scratchAtPointer(event, false)
    }
    canvas.onpointerup = canvas.onpointercancel = () => this.lift()
  }

  private scratchAtPointer({ clientX, clientY }: PointerEvent, isStart: boolean) {
    const canvasRect = this.canvas.getBoundingClientRect()
    const x = ((clientX - canvasRect.left) / canvasRect.width) * this.width
    const y = ((clientY - canvasRect.top) / canvasRect.height) * this.height
    this.eraser(x, y, isStart)
  }

  /**
   * Clears the mask around a point. While the finger moves, only new places add to the scratched area. The start of a
   * touch always adds to it, and counts twice in a new place.
   */
  eraser(x: number, y: number, isStart: boolean) {
    const { size, r, clearPoints } = this
    const scratchedArea = clearPoints.length * r * r
    const square = { x1: x - size, y1: y - size, x2: x + size, y2: y + size }
    const isScratched = clearPoints.some(({ x1, y1, x2, y2 }) => x >= x1 && x <= x2 && y >= y1 && y <= y2)
    if (isStart) clearPoints.push(square)
    if (!isScratched) clearPoints.push(square)
    if (scratchedArea > this.scale * this.totalArea) this.show = true
    this.clearCircle(x, y)
  }

  /** Clears a circle. A canvas can only clear rectangles, so this combines many of them. */
  private clearCircle(x: number, y: number) {
    for (let step = 1; step <= this.r; step++) {
      const halfWidth = this.r - step
      const halfHeight = Math.sqrt(this.r ** 2 - halfWidth ** 2)
      this.context.clearRect(x - halfWidth, y - halfHeight, 2 * halfWidth, 2 * halfHeight)
    }
  }

  /** Removes the rest of the mask if the user has scratched enough. */
  lift() {
    if (!this.show) return
    this.context.clearRect(0, 0, this.width, this.height)
    this.onReveal()
  }
}
