import { standIn } from './standIn'

/**
 * Scans one code with the camera, or from a picture too; nothing when the user gave up. The phone's
 * own scanner reads no pictures, so the app's is the same everywhere.
 */
export const scanCode = ({ album = false } = {}): Promise<string | undefined> =>
  standIn('scan', { album }, async () => {
    const [{ askSheet }, sheet] = await Promise.all([import('./standInSheet'), import('./sheets/ScanSheet.vue')])
    return askSheet(sheet.default, { album })
  })
