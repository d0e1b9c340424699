import { isNative, phone } from './native'
import { standIn } from './standIn'

/** Downloads a file; without an answer there is no status. */
export async function download(address: string): Promise<{ status: number; file?: Blob }> {
  try {
    const response = await fetch(address, { signal: AbortSignal.timeout(60_000) })
    return { status: response.status, file: response.ok ? await response.blob() : undefined }
  } catch {
    return { status: 0 }
  }
}

/** Opens a document in whatever the phone has for it. */
export const openDocument = (address: string) =>
  isNative
    ? phone('openDocument', { address })
    : standIn('document', address, () => void window.open(address, '_blank', 'noopener'))

/** Hands a downloaded installer to the system. */
export const installPackage = (file: Blob) => {
  const address = URL.createObjectURL(file)
  return isNative ? phone('install', { address }) : standIn('install', { size: file.size }, () => undefined)
}
