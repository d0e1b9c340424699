import { callWithAsyncErrorHandling, ErrorCodes, getCurrentInstance, onUnmounted } from 'vue'

/**
 * App-wide events with the type of their payload. Each area declares its own events:
 *
 *     declare module '@/runtime/events' {
 *       interface AppEvents { choose_coupon: UserCoupon | undefined }
 *     }
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface AppEvents {}

type Listener = (payload: never) => void
const listenersByEvent = new Map<string, Set<Listener>>()

export function $emit<E extends keyof AppEvents>(event: E, payload: AppEvents[E]) {
  // Copy the listeners, because a listener may remove itself.
  const listeners = [...(listenersByEvent.get(event) ?? [])]
  for (const listener of listeners) listener(payload as never)
}

/** Listens to an event until the returned function is called. In components, use `useEvent`, which stops by itself. */
export function $on<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => void) {
  const listeners = listenersByEvent.get(event) ?? new Set()
  listenersByEvent.set(event, listeners.add(listener))
  return function stopListening() {
    listeners.delete(listener)
  }
}

/**
 * Listens to an event until the component is unmounted. Vue handles an error in the listener like an error in a click
 * handler, so the user sees a message if the server doesn't respond.
 */
export function useEvent<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => unknown) {
  const component = getCurrentInstance()
  function callListener(payload: AppEvents[E]) {
    void callWithAsyncErrorHandling(listener, component, ErrorCodes.COMPONENT_EVENT_HANDLER, [payload])
  }
  const stopListening = $on(event, callListener)
  onUnmounted(stopListening)
}
