import { toDataUrl } from './camera'

/**
 * Maximum size of a preview picture in bytes. This is below WeChat's limit, because phones
 * compress pictures differently.
 */
const maxPreviewSize = 60_000

/** Converts a picture to JPEG at a different size. Transparent areas become white. */
export function toJpeg(picture: ImageBitmap, scale: number, quality: number) {
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return new Promise<Blob>((resolve, reject) => {
    canvas.toBlob(
      (file) => (file ? resolve(file) : reject(new Error('The picture could not be converted.'))),
      'image/jpeg',
      quality,
    )
  })
}

/**
 * Shrinks a picture until WeChat accepts it, and returns it as a data URL. WeChat rejects previews of more
 * than 64 kB. Its plugin creates the preview by compressing the whole picture again at a quality of 90 %, so
 * do the same here to measure the size.
 */
export async function shrinkForWeChat(picture: Blob, longestSide: number) {
  const original = await createImageBitmap(picture)
  let scale = Math.min(1, longestSide / Math.max(original.width, original.height))
  for (;;) {
    const file = await toJpeg(original, scale, 0.8)
    const preview = await toJpeg(await createImageBitmap(file), 1, 0.9)
    if (preview.size <= maxPreviewSize) return toDataUrl(file)
    scale *= 0.85
  }
}
