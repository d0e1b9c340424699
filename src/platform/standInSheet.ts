import { createApp, type Component } from 'vue'

/** Opens a sheet of a stand-in over the app and waits for its answer; the sheet calls `done`. */
export function askSheet<Answer>(sheet: Component, props: object): Promise<Answer> {
  const place = document.createElement('div')
  document.querySelector('#frame')!.append(place)
  return new Promise((resolve) => {
    const app = createApp(sheet, {
      ...props,
      done(answer: Answer) {
        app.unmount()
        place.remove()
        resolve(answer)
      },
    })
    app.mount(place)
  })
}
