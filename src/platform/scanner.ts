import { isNative } from './native'
import { standIn } from './standIn'

/** Scans one code with the camera, or from a picture too; nothing when the user gave up. */
export async function scanCode({ album = false } = {}): Promise<string | undefined> {
  if (isNative) {
    const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } = await import('@capacitor/barcode-scanner')
    return CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.ALL }).then(
      ({ ScanResult }) => ScanResult || undefined,
      () => undefined,
    )
  }
  return standIn('scan', { album }, async () => {
    const [{ askSheet }, sheet] = await Promise.all([import('./standInSheet'), import('./sheets/ScanSheet.vue')])
    return askSheet(sheet.default, { album })
  })
}
