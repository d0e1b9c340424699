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
      // A double tap counts as one tap, so it closes the preview instead of zooming in.
      doubleScale: false,
      // The preview reacts to touches and not to clicks, so it has to detect double taps itself.
      async beforeClose() {
        const hasJustOpened = performance.now() < openingTime + 500
        // Close a little later. Otherwise, the second half of a double tap would hit the page below.
        await new Promise((resolve) => setTimeout(resolve, 250))
        return !hasJustOpened
      },
      onClose: () => done(),
    })
    return () => preview?.close()
  })
}
