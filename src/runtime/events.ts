import { callWithAsyncErrorHandling, ErrorCodes, getCurrentInstance, onUnmounted } from 'vue'

/**
 * App-wide events and what they carry. An area adds its own:
 *
 *     declare module '@/runtime/events' {
 *       interface AppEvents { choose_coupon: UserCoupon | undefined }
 *     }
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface AppEvents {}

type Listener = (payload: never) => void
const listeners = new Map<string, Set<Listener>>()

export function $emit<E extends keyof AppEvents>(event: E, payload: AppEvents[E]) {
  for (const listener of [...(listeners.get(event) ?? [])]) listener(payload as never)
}

/** Listens until the returned function is called. Pages use `useEvent`, which ends by itself. */
export function $on<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => void) {
  const all = listeners.get(event) ?? new Set()
  listeners.set(event, all.add(listener))
  return () => void all.delete(listener)
}

/** Listens as long as the page lives. What goes wrong in it, or gets no answer, is told as after a tap. */
export function useEvent<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => unknown) {
  const page = getCurrentInstance()
  const told = (payload: AppEvents[E]) =>
    void callWithAsyncErrorHandling(listener, page, ErrorCodes.COMPONENT_EVENT_HANDLER, [payload])
  onUnmounted($on(event, told))
}
