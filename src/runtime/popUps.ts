import { getCurrentInstance, inject, onUnmounted, watch, type ComponentOptions } from 'vue'
import { layOver } from '@/common/layers'
import { isTop, pageKey } from './page'

/**
 * Whatever of the kit lies over a page is drawn by its `van-popup`, sheets and pickers too. Each is noted here
 * while it shows. It hides with its page and comes back with it.
 */
export const notePopUps: ComponentOptions = {
  created() {
    // What its page doesn't let the user close isn't closed by the back key either.
    if (this.$options.name !== 'van-popup' || !getCurrentInstance()?.vnode.props?.['onUpdate:show']) return
    const page = inject(pageKey, undefined)
    let forget: (() => void) | undefined
    watch(
      () => this.$props.show && (!page || isTop(page)),
      (shows) => {
        forget?.()
        forget = shows ? layOver(() => this.$emit('update:show', false)) : undefined
      },
      { immediate: true },
    )
    onUnmounted(() => forget?.())
  },
}
