import { ActionSheet } from 'vant'
import { h, render } from 'vue'

/**
 * Asks for one of a few things in a sheet from the bottom; gives back its place in the list, or nothing:
 *
 *     const which = await askWhich(['拍摄', '相册图片'])
 */
export function askWhich(names: string[]): Promise<number | undefined> {
  // The sheet belongs to the page on top: it hides and goes with it.
  const place = document.createElement('div')
  document.querySelector('.page:not(.away)')?.append(place)
  return new Promise((resolve) => {
    const draw = (show: boolean) => render(h(ActionSheet, { ...handlers, show }), place)
    const end = (which?: number) => {
      resolve(which)
      draw(false)
    }
    const handlers = {
      actions: names.map((name) => ({ name })),
      cancelText: '取消',
      onSelect: (_action: unknown, which: number) => end(which),
      onCancel: () => end(),
      'onUpdate:show': (show: boolean) => show || end(),
      onClosed: () => {
        render(null, place)
        place.remove()
      },
    }
    draw(true)
  })
}
