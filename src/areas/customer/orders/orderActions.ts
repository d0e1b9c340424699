import { findCancelWarning, isPaymentReported } from '@/actions/payment/unconfirmedPayments'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { getMallProducts, toBoughtProduct, type Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

const orderListPage = 'pages/my/order/order'

/** Status changes that a buyer can make. Each has a confirmation question and messages about the result. */
const statusChanges = {
  cancel: {
    status: OrderState.cancelled,
    question: '是否取消订单？',
    confirmText: '取消订单',
    successMessage: '取消订单成功',
    errorMessage: '取消失败',
  },
  receive: {
    status: OrderState.received,
    question: '是否确认收货？',
    confirmText: '确认收货',
    successMessage: '确认收货成功',
    errorMessage: '确认失败',
  },
}

/** Asks the buyer to confirm, then cancels the order or marks it as received. Returns the new status on success. */
export async function updateOrderAfterConfirmation({ id, order_number }: Order, action: keyof typeof statusChanges) {
  const { status, question, confirmText, successMessage, errorMessage } = statusChanges[action]
  const warning = action === 'cancel' ? findCancelWarning(orderListPage, order_number) : undefined
  if (!(await showConfirm({ title: '提示', content: warning ?? question, confirmText }))) return undefined
  const call = () => api.merchant.OrderEditor({ id, status })
  const reply = await submit({ call, errorMessage, successMessage })
  return reply ? status : undefined
}

/**
 * Changes the status of an unpaid order to "paid" if WeChat has reported the payment. The server may not register the
 * payment until a few seconds later. Without this function, the user could pay again or cancel the order until then.
 */
export const applyReportedPayment = <AnyOrder extends Order | undefined>(order: AnyOrder): AnyOrder =>
  order?.status === OrderState.unpaid && isPaymentReported(order.order_number)
    ? { ...order, status: OrderState.paid }
    : order

/** Converts the products of a shop order to the params of a request that orders or pays for the same products. */
export const toProductParams = ({ orderDetails }: Order) =>
  orderDetails.map((line) => {
    const { good_data: product, specification_id: variant, order_num } = line
    return {
      id: product?.id,
      // `variant` is an empty string for products without variants.
      norm_id: (variant && variant.id) || '',
      num: order_num,
      money: toBoughtProduct(line).price,
    }
  })

/** Returns what the buyer has ordered, for the option `contents` of `createPayHandler`. */
export function getOrderContents(order: Order) {
  const { order_type, merchant_message_id: shop, coupon_id, school_data } = order
  const isMallOrder = order_type === OrderKind.mall
  return {
    order_type,
    shop_id: shop ? shop.id : undefined,
    coupon_id,
    // A homestay has no products, but a date range.
    garden_arrive_time: school_data?.arrive_time,
    goods: isMallOrder ? getMallProducts(order) : toProductParams(order),
  }
}

/**
 * Payment options for an order that already exists:
 *
 *     const payOrder = createPayHandler({ ...unpaidOrderOptions, order: () => ({ out_trade_no, pay_mode: 'app' }) })
 */
export const unpaidOrderOptions = {
  send: api.payment.doPay,
  weChatInApp: true,
  statusPage: orderListPage,
} as const
