import { toDataUrl } from './camera'

/**
 * Maximum size of a preview picture in bytes. WeChat's limit is 64 kB, but phones compress pictures differently, so
 * stay below it.
 */
const maxPreviewSize = 60_000

/** Resizes a picture and converts it to JPEG. Transparent areas become white. */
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

const jpegQuality = 0.8
const weChatPreviewQuality = 0.9

/**
 * Shrinks a picture until WeChat accepts it, and returns it as a data URL. `longestSide` is the maximum width and
 * height in px.
 */
export async function shrinkPictureForWeChat(picture: Blob, longestSide: number) {
  const original = await createImageBitmap(picture)
  let scale = Math.min(1, longestSide / Math.max(original.width, original.height))
  for (;;) {
    const file = await toJpeg(original, scale, jpegQuality)
    // WeChat rejects pictures with a large preview. The WeChat plugin creates the preview by compressing the picture
    // again, so do the same to measure the preview's size.
    const preview = await toJpeg(await createImageBitmap(file), 1, weChatPreviewQuality)
    if (preview.size <= maxPreviewSize) return toDataUrl(file)
    // Try again with a smaller picture.
    scale *= 0.85
  }
}
