import { toDataUrl } from '@/platform/camera'
import { download } from '@/platform/files'

/**
 * A part of a page as a picture, in its whole length and without its buttons:
 *
 *     <div ref="record" class="lm-body">…</div>
 *     <ActionButton @click="async () => saveToAlbum(await captureElement(record))">保存图片</ActionButton>
 *
 * Nothing where it can't be drawn; `saveToAlbum` says so.
 */
export async function captureElement(part: HTMLElement | null): Promise<Blob | undefined> {
  if (!part) return undefined
  const { domToBlob } = await import('modern-screenshot')
  try {
    return await domToBlob(part, {
      type: 'image/jpeg',
      scale: 2,
      backgroundColor: getComputedStyle(part).getPropertyValue('--page'),
      filter: (node) => !(node instanceof Element && node.matches('.lm-btn')),
      // The phone's own letters do, and the kit names some of another host.
      font: false,
      // On a phone only downloads get the pictures of hosts that give web pages no permission.
      async fetchFn(address) {
        const { file } = await download(address)
        return file ? toDataUrl(file) : false
      },
    })
  } catch (error) {
    console.warn(error)
    return undefined
  }
}
