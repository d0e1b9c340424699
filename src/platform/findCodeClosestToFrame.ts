type Box = Pick<DOMRect, 'x' | 'y' | 'width' | 'height'>
type Video = Pick<HTMLVideoElement, 'videoWidth' | 'videoHeight' | 'getBoundingClientRect'>

interface Point {
  x: number
  y: number
}

const getCentre = ({ x, y, width, height }: Box): Point => ({ x: x + width / 2, y: y + height / 2 })

/**
 * Returns the code closest to the centre of `frame`, the element in which the user centres the code to scan. Ignores
 * codes that the user can't see, because the camera's picture is larger than the visible part of the video.
 */
export function findCodeClosestToFrame<Code extends { boundingBox: Box }>(
  codes: Code[],
  video: Video,
  frame: Pick<Element, 'getBoundingClientRect'>,
): Code | undefined {
  const videoBox = video.getBoundingClientRect()
  const videoCentre = getCentre(videoBox)
  const frameCentre = getCentre(frame.getBoundingClientRect())
  // With `object-fit: cover`, the picture fills the whole element, and the rest of the picture is cut off.
  const scale = Math.max(videoBox.width / video.videoWidth, videoBox.height / video.videoHeight)

  /** Converts a position in the camera's picture to a position on the screen. */
  const toScreenPoint = ({ x, y }: Point): Point => ({
    x: videoCentre.x + (x - video.videoWidth / 2) * scale,
    y: videoCentre.y + (y - video.videoHeight / 2) * scale,
  })
  const getScreenCentre = (code: Code) => toScreenPoint(getCentre(code.boundingBox))
  const isVisible = (code: Code) => {
    const { x, y } = getScreenCentre(code)
    return Math.abs(x - videoCentre.x) < videoBox.width / 2 && Math.abs(y - videoCentre.y) < videoBox.height / 2
  }
  const getDistanceToFrame = (code: Code) => {
    const { x, y } = getScreenCentre(code)
    return Math.hypot(x - frameCentre.x, y - frameCentre.y)
  }
  const visibleCodes = codes.filter(isVisible)
  return visibleCodes.toSorted((first, second) => getDistanceToFrame(first) - getDistanceToFrame(second))[0]
}
