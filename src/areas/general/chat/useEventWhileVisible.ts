import { onUnmounted } from 'vue'
import { onHide, onShow, usePage } from '@/runtime'
import { $on, type AppEvents } from '@/runtime/events'

/** Listens to an event while the page is visible, and ignores the event while another page covers it. */
export function useEventWhileVisible<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => void) {
  let stopListening = () => {}
  function listen() {
    stopListening()
    stopListening = $on(event, listener)
  }
  // `onShow` has already run if the component is created later than the page, for example in a tab.
  if (usePage().ready) listen()
  onShow(listen)
  onHide(() => stopListening())
  onUnmounted(() => stopListening())
}
