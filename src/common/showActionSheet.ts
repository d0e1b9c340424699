import { ActionSheet } from 'vant'
import { h, render } from 'vue'
import { showOverlay } from '@/common/overlays'

/**
 * Asks for one of a few things in a sheet from the bottom; gives back its place in the list, or nothing:
 *
 *     const which = await showActionSheet(['拍摄', '相册图片'])
 */
export function showActionSheet(names: string[]): Promise<number | undefined> {
  const place = document.createElement('div')
  document.querySelector('#frame')!.append(place)
  return showOverlay<number>((answer) => {
    const draw = (show: boolean) => render(h(ActionSheet, { ...handlers, show }), place)
    const handlers = {
      // What is gone can't be had back.
      actions: names.map((name) => ({ name, color: name === '删除' ? 'var(--danger)' : undefined })),
      cancelText: '取消',
      onSelect: (_action: unknown, which: number) => answer(which),
      onCancel: () => answer(),
      'onUpdate:show': (show: boolean) => show || answer(),
      onClosed: () => {
        render(null, place)
        place.remove()
      },
    }
    draw(true)
    return () => draw(false)
  })
}
