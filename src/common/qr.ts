import { encode, renderSVG } from 'uqr'

/** A QR code as the address of a picture, sharp at every size. */
export const createQrImageUrl = (text: string) =>
  `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { ecc: 'M', border: 1 }))}`

/** A QR code as rows of squares, true for the dark ones. */
export const createQrMatrix = (text: string) => encode(text, { ecc: 'M', border: 1 }).data
