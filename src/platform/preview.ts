import { blockTaps, showOverlay } from '@/common/overlays'

/**
 * Shows pictures in full-screen mode, starting with the picture at `startIndex`. Does nothing if all URLs are empty.
 */
export async function previewPictures(urls: string[], startIndex = 0) {
  if (!urls.some(Boolean)) return
  const { showImagePreview } = await import('./lazyVant')
  await showOverlay((done) => {
    // The preview closes on touch events, but `treatDoubleTapsAsSingle` only ignores clicks. So block taps. Otherwise, a
    // double tap would open the preview and close it again.
    blockTaps(500)
    const preview = showImagePreview({
      images: urls,
      startPosition: startIndex,
      showIndex: urls.length > 1,
      teleport: '#frame',
      closeOnPopstate: false,
      // A single tap closes the picture, but a double tap zooms in. Users who tap everything twice need the button.
      closeable: true,
      onClose() {
        // If a double tap closes the preview, its second half must not hit the page below.
        blockTaps(500)
        done()
      },
    })
    return () => preview?.close()
  })
}
