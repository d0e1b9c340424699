import { getLabel } from '@/common/labels'
import { OrderState } from '@/records/orderState'
import { DeliveryState } from '@/records/deliveryState'
import type { TakeawayOrder } from './record'

type Words = Record<number, string>

/** What a place calls the states of an order. Those by `status` come first; the rest is how far it has come. */
interface View {
  ended: Words
  takeaway: Words
  errand: Words
}

const inList = { 1: '未接单', 2: '待取货', 3: '待取货', 4: '配送中', 5: '已完成' }
const inDetail = { 1: '等待骑手接单', 2: '商家制作中', 3: '骑手取货中', 4: '骑手配送中', 5: '已完成' }

const views = {
  /** The customer's list. */
  list: { ended: { 1: '待支付', 6: '退款中', 7: '', 8: '已退款' }, takeaway: inList, errand: inList },
  /** The customer's page of one order. */
  detail: {
    ended: { 1: '', 6: '退款申请中', 7: '', 8: '退款成功' },
    takeaway: inDetail,
    errand: { ...inDetail, 2: '骑手取货中' },
  },
  rider: {
    ended: {},
    takeaway: { 1: '未接单', 2: '制作中', 3: '待取货', 4: '配送中', 5: '已完成' },
    errand: { 1: '未接单', 2: '待取货', 4: '配送中', 5: '已完成' },
  },
  /** The shop's list says only what became of the money. */
  shop: { ended: { 6: '申请退款中', 8: '退款成功' }, takeaway: {}, errand: {} },
} satisfies Record<string, View>

/** How an order stands, in the words of the place that shows it: `stageOf(order, 'rider')`. */
export function stageOf({ errand, status, takefood_status }: TakeawayOrder, view: keyof typeof views) {
  const { ended, ...progress }: View = views[view]
  return ended[status] ?? getLabel(errand ? progress.errand : progress.takeaway, takefood_status)
}

const idle = [OrderState.unpaid, OrderState.returning, OrderState.cancelled, OrderState.refunded]
/** Neither unpaid nor cancelled, refunded or about to be. */
export const isRunning = ({ status }: TakeawayOrder) => !idle.includes(status)
/** What the shop was paid for, and may have to give back. */
export const isForShop = ({ status }: TakeawayOrder) => ![OrderState.unpaid, OrderState.cancelled].includes(status)

/** What the customer can do in his list. Before a rider has taken it, a cancelled order is paid back at once. */
export type CustomerStep = 'cancel' | 'pay' | 'refund' | 'rate'
export function customerSteps(order: TakeawayOrder): CustomerStep[] {
  if (order.status === OrderState.unpaid) return ['cancel', 'pay']
  return [
    ...(isRunning(order) && order.takefood_status === DeliveryState.waiting ? (['refund'] as const) : []),
    ...(order.status === OrderState.received ? (['rate'] as const) : []),
  ]
}

/** Once a meal is under way, the shop decides about the money; errands can't be given back. */
export const canAskRefund = (order: TakeawayOrder) => !order.errand && isRunning(order)

/** The rider's next step. A meal is fetched when the shop has made it, an errand as soon as he has taken it. */
export type RiderStep = 'grab' | 'fetch' | 'deliver'
export function riderStep({ errand, takefood_status }: TakeawayOrder): RiderStep | undefined {
  const made = errand ? DeliveryState.taken : DeliveryState.ready
  const steps: Partial<Record<DeliveryState, RiderStep>> = {
    [DeliveryState.waiting]: 'grab',
    [made]: 'fetch',
    [DeliveryState.onItsWay]: 'deliver',
  }
  return steps[takefood_status]
}
