import { downloadFile, toDataUrl } from '@/platform/files'

/**
 * Takes a screenshot of an element in its full height, without its buttons. Returns undefined if that fails, so that
 * `saveToAlbum` shows an error message:
 *
 *     <div ref="record" class="lm-body">…</div>
 *     <ActionButton @click="async () => saveToAlbum(await captureElement(record))">保存图片</ActionButton>
 */
export async function captureElement(element: HTMLElement | null): Promise<Blob | undefined> {
  if (!element) return undefined
  const { domToBlob } = await import('modern-screenshot')
  try {
    return await domToBlob(element, {
      type: 'image/jpeg',
      scale: 2,
      backgroundColor: getComputedStyle(element).getPropertyValue('--page'),
      filter: (node) => !(node instanceof Element && node.matches('.lm-btn')),
      // Don't embed any fonts. The app uses the phone's own fonts, and the UI kit only refers to fonts on another host.
      font: false,
      // Some picture hosts don't let web pages read their files (CORS), but phones can download the files natively.
      async fetchFn(url) {
        const { file } = await downloadFile(url)
        return file ? toDataUrl(file) : false
      },
    })
  } catch (error) {
    console.warn(error)
    return undefined
  }
}
