import { reactive, shallowRef } from 'vue'
import { NoAnswer, type Reply } from '@/api/request'
import { toast } from '@/common/feedback'
import { onPullDownRefresh } from '@/runtime'

/**
 * One thing that a page shows, loaded at once and anew when the page is pulled down. `Loaded` draws
 * what belongs to the waiting:
 *
 *     const order = useLoaded(() => api.user.getOrderDetail<OrderRecord>({ id }))
 *     <Loaded v-slot="{ data }" :of="order">{{ data.order_no }}</Loaded>
 *
 * To load it at each show as well: `onShow(order.reload)`. What is there stays until the new comes.
 */
export function useLoaded<Data>(ask: () => Promise<Reply<Data>>) {
  const data = shallowRef<Data>()
  let query = 0

  async function load() {
    const current = ++query
    Object.assign(loaded, { loading: true, failed: false })
    let reply: Reply<Data> | undefined
    try {
      reply = await ask()
    } catch (error) {
      if (!(error instanceof NoAnswer)) throw error
    }
    if (current !== query) return
    Object.assign(loaded, { loading: false, failed: !reply })
    if (reply?.code === 1) data.value = reply!.data
    else if (reply) toast(String(reply.msg ?? ''))
  }

  /** A page that opens is shown in the same moment, and one load is enough for both. */
  let opening: Promise<void> | undefined
  const reload = () => opening ?? load()

  const loaded = reactive({ data, loading: true, failed: false, reload })
  onPullDownRefresh(reload)
  opening = load()
  queueMicrotask(() => (opening = undefined))
  return loaded
}
