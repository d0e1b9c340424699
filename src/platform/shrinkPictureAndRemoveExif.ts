import { toDataUrl } from './files'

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

/**
 * Whether a photo contains EXIF data, such as the location where the photo was taken. Other users could read this data,
 * because they can download uploaded pictures.
 */
async function hasExifData(picture: Blob) {
  const content = await new Response(picture).text()
  // EXIF data starts with "Exif" in JPEG files, with "eXIf" in PNG files and with "EXIF" in WebP files. Some photos
  // store the location only as "exif:GPSLatitude" in their XMP data.
  return /Exif|eXIf|EXIF|exif:GPS/.test(content)
}

/** iPhones can't draw larger pictures. */
const maxPixels = 16_000_000

/**
 * Returns the factor by which to shrink a picture so that its longer side is at most `maxSideLength` px long. Very long
 * pictures may exceed this length.
 */
function getPictureScale({ width, height }: ImageBitmap, maxSideLength: number) {
  const longerSide = Math.max(width, height)
  const shorterSide = Math.min(width, height)
  const scaleForLongerSide = maxSideLength / longerSide
  // A very long picture, such as a screenshot of a whole chat, would become too narrow to read. Keep its shorter side
  // at half of `maxSideLength` instead.
  const scaleForShorterSide = maxSideLength / 2 / shorterSide
  const scaleForBothSides = Math.max(scaleForLongerSide, scaleForShorterSide)
  const scaleForMaxPixels = Math.sqrt(maxPixels / (width * height))
  return Math.min(1, scaleForBothSides, scaleForMaxPixels)
}

const jpegQuality = 0.85

/**
 * Shrinks large pictures, because uploads are slow in rural areas. Also converts photos with EXIF data, which removes
 * this data. Returns small pictures and other files unchanged.
 */
export async function shrinkPictureAndRemoveExif(
  file: Blob,
  { maxSideLength = 2000, maxBytes = 500_000 } = {},
): Promise<Blob> {
  const isPicture = /^image\/(jpeg|png|webp)$/.test(file.type)
  if (!isPicture) return file
  const mustRemoveExifData = await hasExifData(file)
  if (file.size < maxBytes && !mustRemoveExifData) return file
  try {
    const picture = await createImageBitmap(file)
    const convertedFile = await toJpeg(picture, getPictureScale(picture, maxSideLength), jpegQuality)
    return mustRemoveExifData || convertedFile.size < file.size ? convertedFile : file
  } catch {
    // The browser can't read the picture, so upload it as it is.
    return file
  }
}

/**
 * Maximum size of a preview picture in bytes. WeChat's limit is 64 kB, but phones compress pictures differently, so
 * stay below it.
 */
const maxPreviewSize = 60_000
const weChatPictureQuality = 0.8
const weChatPreviewQuality = 0.9

/**
 * Shrinks a picture until WeChat accepts it, and returns it as a data URL. `longestSide` is the maximum width and
 * height in px.
 */
export async function shrinkPictureForWeChat(picture: Blob, longestSide: number) {
  const original = await createImageBitmap(picture)
  let scale = Math.min(1, longestSide / Math.max(original.width, original.height))
  for (;;) {
    const file = await toJpeg(original, scale, weChatPictureQuality)
    // WeChat rejects pictures with a large preview. The WeChat plugin creates the preview by compressing the picture
    // again, so do the same to measure the preview's size.
    const preview = await toJpeg(await createImageBitmap(file), 1, weChatPreviewQuality)
    if (preview.size <= maxPreviewSize) return toDataUrl(file)
    // Try again with a smaller picture.
    scale *= 0.85
  }
}
