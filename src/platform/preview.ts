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
      // Show a close button for users who tap everything twice, because a double tap on the picture only zooms.
      closeable: true,
      // The preview closes on a touch, which `treatDoubleTapsAsSingle` doesn't ignore. Without this delay, a double tap
      // would open the preview and close it again. The second tap comes up to 500 ms after the first one, and Vant then
      // waits for another 250 ms before it closes the preview.
      beforeClose: () => performance.now() > openingTime + 800,
      onClose() {
        // If a double tap closes the preview, its second half must not hit the page below.
        blockTaps(500)
        done()
      },
    })
    return () => preview?.close()
  })
}
