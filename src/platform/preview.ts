import { blockTaps, showOverlay } from '@/common/overlays'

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
      // Turn off zooming by a double tap. A single tap closes the preview, and a double tap counts as a single one.
      doubleScale: false,
      // The preview closes on a touch, which `treatDoubleTapsAsSingle` doesn't ignore. Without this delay, a double tap
      // would open the preview and close it again.
      beforeClose: () => performance.now() > openingTime + 500,
      onClose() {
        // If a double tap closes the preview, its second half must not hit the page below.
        blockTaps(500)
        done()
      },
    })
    return () => preview?.close()
  })
}
