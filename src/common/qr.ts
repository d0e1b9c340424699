import { encode, renderSVG } from 'uqr'

/** Medium error correction, and a white border that is one square wide. */
const qrOptions = { ecc: 'M', border: 1 } as const

/** Creates a QR code as an SVG image. Returns a data URL for the `src` attribute of an `img` element. */
export function createQrImageUrl(text: string) {
  const svg = renderSVG(text, qrOptions)
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}

/** Creates a QR code as rows of squares. Black squares are true, white squares are false. */
export const createQrMatrix = (text: string) => encode(text, qrOptions).data
