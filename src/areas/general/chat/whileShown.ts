import { onUnmounted } from 'vue'
import { onHide, onShow, usePage } from '@/runtime'
import { $on, type AppEvents } from '@/runtime/events'

/** Listens to an event while the page is on top; pages below it leave the event to the others. */
export function whileShown<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => void) {
  let stop = () => {}
  function listen() {
    stop()
    stop = $on(event, listener)
  }
  // A part that comes later, as in a tab, has missed the moment in which its page was shown.
  if (usePage().ready) listen()
  onShow(listen)
  onHide(() => stop())
  onUnmounted(() => stop())
}
