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
      // Close the preview after a double tap instead of zooming in, because a double tap counts as one tap.
      doubleScale: false,
      // The preview reacts to touches, but `treatDoubleTapsAsSingle` only ignores clicks. So handle double taps here.
      async beforeClose() {
        const isOpeningTap = performance.now() < openingTime + 500
        if (isOpeningTap) return false
        // Close a little later. Otherwise, the second half of a double tap would hit the page below.
        await new Promise((resolve) => setTimeout(resolve, 250))
        return true
      },
      onClose: () => done(),
    })
    return () => preview?.close()
  })
}
