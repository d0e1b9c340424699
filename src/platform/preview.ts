import { showOverlay } from '@/common/overlays'

/**
 * Shows pictures in full-screen mode, starting with the picture at `startIndex`. Does nothing if all URLs are empty.
 */
export async function previewPictures(urls: string[], startIndex = 0) {
  if (!urls.some(Boolean)) return
  const { showImagePreview } = await import('./lazyVant')
  await showOverlay((done) => {
    const preview = showImagePreview({
      images: urls,
      startPosition: startIndex,
      showIndex: urls.length > 1,
      teleport: '#frame',
      closeOnPopstate: false,
      onClose: () => done(),
    })
    return () => preview?.close()
  })
}
