import { getOrderStatusLabel, orderStatusLabels, type Order, type OrderStatusLabels } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

const words = { ...orderStatusLabels, 5: '交易完成', 9: '已拒绝退货' }
const answers = ['已同意退货', '已拒绝退货']

/** How a shop's orders stand, in its list and on the page of one. */
export const listWords: OrderStatusLabels = { ...words, 3: '已发货', 6: ['退货待处理', ...answers] }
export const detailWords: OrderStatusLabels = { ...words, 6: ['用户退货待处理', ...answers] }

/** Whether the shop has to answer a return. */
export const isAsked = ({ status, refund_i }: Order) =>
  status === OrderState.returning && Number(refund_i?.status) === 1

const tones: Record<number, string> = { 1: 'off', 2: 'wait', 4: 'ok', 5: 'ok', 8: 'off', 9: 'bad' }

/** The state of an order with the colour that goes with it. */
export const stateOf = (order: Order, words: OrderStatusLabels) => ({
  label: getOrderStatusLabel(order, words),
  tone: isAsked(order) ? 'wait' : tones[order.status],
})

/** The tabs of the list, with the server's numbers for them. */
export const tabs = [
  [0, '全部'],
  [2, '待发货'],
  [4, '待评价'],
  [5, '已完成'],
  [6, '用户退货'],
  [9, '拒绝退货'],
] as const

const unlisted = [OrderKind.outsideTheApp, OrderKind.withdrawal, OrderKind.smartOrder, OrderKind.takeaway]
export const isListed = ({ status, order_type }: Order) =>
  status !== OrderState.cancelled && !unlisted.includes(order_type)

/** What the city keeps in supply is handed out at once: sent is done. */
const supplies = 3065
export const sentStatus = ({ orderDetails }: Order) =>
  orderDetails.some(({ good_data }) => Number(good_data?.classify_one) === supplies) ? OrderState.done : OrderState.sent
