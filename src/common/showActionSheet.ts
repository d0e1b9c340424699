import { ActionSheet } from 'vant'
import { h, render } from 'vue'
import { showOverlay } from '@/common/overlays'

/**
 * Lets the user choose from a list of actions at the bottom edge of the screen. Returns the index of the chosen action,
 * or undefined if the user cancels:
 *
 *     const index = await showActionSheet(['拍摄', '相册图片'])
 */
export function showActionSheet(names: string[]): Promise<number | undefined> {
  const container = document.createElement('div')
  document.querySelector('#frame')!.append(container)
  return showOverlay<number>((answer) => {
    const renderSheet = (show: boolean) => render(h(ActionSheet, { ...props, show }), container)
    const props = {
      // Show 删除 (delete) in red, because the user can't undo it.
      actions: names.map((name) => ({ name, color: name === '删除' ? 'var(--danger)' : undefined })),
      cancelText: '取消',
      onSelect: (_action: unknown, index: number) => answer(index),
      onCancel: () => answer(),
      'onUpdate:show': (show: boolean) => {
        if (!show) answer()
      },
      onClosed: () => {
        render(null, container)
        container.remove()
      },
    }
    renderSheet(true)
    return () => renderSheet(false)
  })
}
