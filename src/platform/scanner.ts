import { withMock } from './mockPhone'

let scanning = false

/**
 * Scans one code with the camera, or from a picture too; nothing when the user gave up, or is scanning already.
 * The phone's own scanner reads no pictures, so the app's is the same everywhere.
 */
export async function scanCode({ album = false } = {}): Promise<string | undefined> {
  if (scanning) return undefined
  scanning = true
  try {
    return await withMock('scan', { album }, async () => {
      const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/ScanSheet.vue')])
      return openSheet<string>(sheet.default, { album })
    })
  } finally {
    scanning = false
  }
}
