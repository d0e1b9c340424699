import { createApp, type Component } from 'vue'
import { showOverlay } from '@/common/overlays'

let open = false

/**
 * Opens a sheet of a stand-in over the app and waits for its answer; the sheet calls `done`. While one is open
 * a second gets no answer: it came from a tap too many.
 */
export async function openSheet<Answer>(sheet: Component, props: object): Promise<Answer | undefined> {
  if (open) return undefined
  open = true
  return showOverlay<Answer>((done) => {
    const place = document.createElement('div')
    document.querySelector('#frame')!.append(place)
    const app = createApp(sheet, { ...props, done })
    app.mount(place)
    return () => {
      app.unmount()
      place.remove()
      open = false
    }
  })
}
