import { onUnmounted } from 'vue'
import { onHide, onShow, usePage } from '@/runtime'
import { $on, type AppEvents } from '@/runtime/events'

/** Listens to an event only while the current page is visible, not while another page covers it. */
export function useEventWhileVisible<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => void) {
  let stopListening = () => {}
  function listen() {
    stopListening()
    stopListening = $on(event, listener)
  }
  // `onShow` doesn't run for a component that is created while the page is already visible, so start listening here.
  if (usePage().ready) listen()
  onShow(listen)
  onHide(() => stopListening())
  onUnmounted(() => stopListening())
}
