import { createApp, type Component } from 'vue'
import { showOverlay } from '@/common/overlays'

let isSheetOpen = false

/**
 * Opens a sheet on top of the app and returns its result. The sheet closes itself by passing the result to `done`.
 * Returns undefined if another sheet is already open.
 */
export async function openSheet<Result>(sheet: Component, props: object): Promise<Result | undefined> {
  if (isSheetOpen) return undefined
  isSheetOpen = true
  return showOverlay<Result>((done) => {
    const container = document.createElement('div')
    document.querySelector('#frame')!.append(container)
    const app = createApp(sheet, { ...props, done })
    app.mount(container)
    return function closeSheet() {
      app.unmount()
      container.remove()
      isSheetOpen = false
    }
  })
}
