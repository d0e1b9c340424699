import { onHide, onShow } from '@/runtime'
import { $on, type AppEvents } from '@/runtime/events'

/** Listens to an event while the page is on top; pages below it leave the event to the others. */
export function whileShown<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => void) {
  let stop = () => {}
  onShow(() => {
    stop()
    stop = $on(event, listener)
  })
  onHide(() => stop())
}
