import { showOverlay } from '@/common/overlays'

/** Shows pictures over the whole screen, once there are addresses to find them at. */
export async function previewPictures(addresses: string[], first = 0) {
  if (!addresses.some(Boolean)) return
  const { showImagePreview } = await import('./lazyVant')
  await showOverlay((done) => {
    const images = { images: addresses, startPosition: first, showIndex: addresses.length > 1 }
    const preview = showImagePreview({ ...images, teleport: '#frame', closeOnPopstate: false, onClose: () => done() })
    return () => preview?.close()
  })
}
