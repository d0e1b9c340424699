import { refund } from '@/actions/orders'
import { api, ask } from '@/api'
import { toastDone } from '@/common/feedback'
import type { Order } from '@/records/order'

/** Takes the goods back, or doesn't. Tells whether that was done; until then nobody can say the opposite. */
export async function answerReturn({ id, order_number, refund_i }: Order, agreed: boolean) {
  const reply = agreed
    ? await refund(order_number, refund_i?.reason)
    : await ask(api.merchant.OrderEditor({ id, status: 9 }), { loading: true })
  if (reply) toastDone(agreed ? '已同意' : '已拒绝')
  return Boolean(reply)
}
