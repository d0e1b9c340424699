import { withMock } from './mockPhone'

let isScanning = false

/**
 * Scans a QR code or barcode with the camera and returns its text. With `album`, the user can also choose a picture of
 * the code. Returns undefined if the user cancels or if the scanner is already open.
 *
 * The app has its own scanner, because the phones' scanners can't read codes from pictures.
 */
export async function scanCode({ album = false } = {}): Promise<string | undefined> {
  if (isScanning) return undefined
  isScanning = true
  try {
    return await withMock('scan', { album }, async () => {
      const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/ScanSheet.vue')])
      return openSheet<string>(sheet.default, { album })
    })
  } finally {
    isScanning = false
  }
}
