import { standIn } from './standIn'

let scanning = false

/**
 * Scans one code with the camera, or from a picture too; nothing when the user gave up, or is scanning already.
 * The phone's own scanner reads no pictures, so the app's is the same everywhere.
 */
export async function scanCode({ album = false } = {}): Promise<string | undefined> {
  if (scanning) return undefined
  scanning = true
  try {
    return await standIn('scan', { album }, async () => {
      const [{ askSheet }, sheet] = await Promise.all([import('./standInSheet'), import('./sheets/ScanSheet.vue')])
      return askSheet<string>(sheet.default, { album })
    })
  } finally {
    scanning = false
  }
}
