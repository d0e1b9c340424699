import { refundOrder } from '@/actions/orders'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Order } from '@/records/order'
import { OrderState } from '@/records/orderState'

/** Takes the goods back, or doesn't. Gives something back if that was done; until then nobody can say the opposite. */
export const answerReturn = ({ id, order_number, refund_i }: Order, agreed: boolean) =>
  agreed
    ? refundOrder(order_number, refund_i?.reason, { successMessage: '已同意' })
    : submit({
        call: () => api.merchant.OrderEditor({ id, status: OrderState.refused }),
        loading: true,
        successMessage: '已拒绝',
      })
