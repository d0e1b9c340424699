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
      // Close the preview after a double tap instead of zooming in, because a double tap counts as one tap.
      doubleScale: false,
      // The preview closes on a touch, but `treatDoubleTapsAsSingle` only ignores clicks. So ignore the second half of the
      // double tap that has opened the preview, and of the one that closes it.
      beforeClose: () => performance.now() > openingTime + 500,
      onClose() {
        blockTaps(500)
        done()
      },
    })
    return () => preview?.close()
  })
}
