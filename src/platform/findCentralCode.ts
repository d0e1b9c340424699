type Box = Pick<DOMRect, 'x' | 'y' | 'width' | 'height'>
type Video = Pick<HTMLVideoElement, 'videoWidth' | 'videoHeight' | 'getBoundingClientRect'>

const getCentre = ({ x, y, width, height }: Box) => ({ x: x + width / 2, y: y + height / 2 })

/**
 * Returns the code closest to the centre of `frame`, the element in which the user centres the code to scan. Ignores
 * codes that the user can't see, because the camera's picture is larger than the visible part of the video.
 */
export function findCentralCode<Code extends { boundingBox: Box }>(
  codes: Code[],
  video: Video,
  frame: Pick<Element, 'getBoundingClientRect'>,
): Code | undefined {
  const videoBox = video.getBoundingClientRect()
  const videoCentre = getCentre(videoBox)
  const frameCentre = getCentre(frame.getBoundingClientRect())
  // With `object-fit: cover`, the picture fills the whole element, and the rest of the picture is cut off.
  const scale = Math.max(videoBox.width / video.videoWidth, videoBox.height / video.videoHeight)

  const codePositions = codes.map((code) => {
    const { x, y } = getCentre(code.boundingBox)
    const distanceToVideoCentre = {
      x: (x - video.videoWidth / 2) * scale,
      y: (y - video.videoHeight / 2) * scale,
    }
    const isVisible =
      Math.abs(distanceToVideoCentre.x) < videoBox.width / 2 && Math.abs(distanceToVideoCentre.y) < videoBox.height / 2
    const distanceToFrame = Math.hypot(
      videoCentre.x + distanceToVideoCentre.x - frameCentre.x,
      videoCentre.y + distanceToVideoCentre.y - frameCentre.y,
    )
    return { code, isVisible, distanceToFrame }
  })
  return codePositions
    .filter(({ isVisible }) => isVisible)
    .toSorted((first, second) => first.distanceToFrame - second.distanceToFrame)[0]?.code
}
