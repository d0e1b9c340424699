import { encode, renderSVG } from 'uqr'

/** Creates a QR code as an SVG image. Returns a data URL for the `src` of an image. */
export const createQrImageUrl = (text: string) =>
  `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { ecc: 'M', border: 1 }))}`

/** Creates a QR code as rows of squares, where true stands for a black square. */
export const createQrMatrix = (text: string) => encode(text, { ecc: 'M', border: 1 }).data
