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

/**
 * Downloads an installer and hands it to the system; gives back the download's status, 0 without an
 * answer. Fails when the system refuses the installer. The file never passes through the page, which
 * would have to hold all of it in memory.
 */
export const installPackage = (address: string) =>
  isNative ? phone('install', { address }) : standIn('install', address, () => ({ status: 200 }))
