import { withMock } from './mockPhone'

let isScanning = false

/**
 * Scans a code with the camera, or from a picture if `album` is set. Returns undefined if the user cancels or is
 * scanning already. The app has its own scanner, because those of phones can't read codes from pictures.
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
