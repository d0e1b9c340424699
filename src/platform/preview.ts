import { showOverlay } from '@/common/overlays'

/**
 * Shows pictures in full-screen mode, starting with the picture at `startIndex`. Does nothing if all URLs are empty.
 */
export async function previewPictures(urls: string[], startIndex = 0) {
  if (!urls.some(Boolean)) return
  const { showImagePreview } = await import('./lazyVant')
  const openingTime = performance.now()
  await showOverlay((done) => {
    const preview = showImagePreview({
      images: urls,
      startPosition: startIndex,
      showIndex: urls.length > 1,
      teleport: '#frame',
      closeOnPopstate: false,
      // The preview reacts to touches instead of clicks, and closes a quarter of a second later. Ignore the second half
      // of the double tap that has opened the preview.
      beforeClose: () => performance.now() > openingTime + 750,
      onClose: () => done(),
    })
    return () => preview?.close()
  })
}
