import { api } from '@/api'
import { listOf } from '@/common/given'
import { readOrder } from '@/records/order'

/**
 * One order by its id. On a page:
 *
 *     const order = useLoaded(() => loadOrder(id), { show: true })
 */
export async function loadOrder(id: unknown) {
  const reply = await api.user.getOrderDetail({ id })
  return { ...reply, data: listOf(reply.data).map(readOrder)[0] }
}
