import { toDataUrl } from './camera'

/** In bytes, with some room: phones don't all pack alike. */
const mostPreview = 60_000

/** As a JPEG, on white where it lets something through. */
export function toJpeg(picture: ImageBitmap, scale: number, quality: number) {
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return new Promise<Blob>((resolve, reject) =>
    canvas.toBlob((file) => (file ? resolve(file) : reject(new Error('not packed'))), 'image/jpeg', quality),
  )
}

/**
 * A picture as WeChat takes it. It refuses previews above 64 kB, and its plugin makes one by packing the whole picture
 * once more at quality 90: so the picture shrinks until that is small enough.
 */
export async function shrinkForWeChat(picture: Blob, longestSide: number) {
  const whole = await createImageBitmap(picture)
  let scale = Math.min(1, longestSide / Math.max(whole.width, whole.height))
  for (;;) {
    const file = await toJpeg(whole, scale, 0.8)
    const preview = await toJpeg(await createImageBitmap(file), 1, 0.9)
    if (preview.size <= mostPreview) return toDataUrl(file)
    scale *= 0.85
  }
}
