import { getCurrentInstance, inject, onUnmounted, watch, type ComponentOptions } from 'vue'
import { layOver } from '@/common/layers'
import { isTop, pageKey } from './page'

/**
 * While `open` says so, something lies over the page, or one is on a later step of it: the back key closes that first.
 *
 *     useLayer(() => step.value > 1, () => step.value--)
 */
export function useLayer(open: () => boolean, close: () => void) {
  const page = inject(pageKey, undefined)
  let forget: (() => void) | undefined
  // It hides with its page and comes back with it.
  watch(
    () => open() && (!page || isTop(page)),
    (shows) => {
      forget?.()
      forget = shows ? layOver(close) : undefined
    },
    { immediate: true },
  )
  onUnmounted(() => forget?.())
}

/** Whatever of the kit lies over a page is drawn by its `van-popup`, sheets and pickers too. */
export const notePopUps: ComponentOptions = {
  created() {
    // What its page doesn't let the user close isn't closed by the back key either.
    if (this.$options.name !== 'van-popup' || !getCurrentInstance()?.vnode.props?.['onUpdate:show']) return
    useLayer(
      () => this.$props.show,
      () => this.$emit('update:show', false),
    )
  },
}
