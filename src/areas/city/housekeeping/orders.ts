import { OrderKind } from '@/records/orderKind'
import type { ServiceOrder } from './replies'

/** What the buyer and the firm can do with an order. */
export type BuyerDeed = 'pay' | 'cancel' | 'refund' | 'confirm' | 'rate'
export type FirmDeed = 'start' | 'finish' | 'payBack'
type Deed = { buyer: BuyerDeed; firm: FirmDeed }

interface Side<Who extends keyof Deed> {
  /** Says how it stands, where no button does. */
  state?: string
  /** The likely one last. */
  deeds?: { readonly [Name in Deed[Who]]?: string }
}

const refund = '申请退款'

/** How an order of housekeeping stands, for both sides. */
export const orderStates: { readonly [status: string]: { buyer: Side<'buyer'>; firm: Side<'firm'> } } = {
  0: { buyer: { state: '已取消' }, firm: { state: '已取消' } },
  1: { buyer: { deeds: { cancel: '取消订单', pay: '去支付' } }, firm: { state: '待支付' } },
  2: { buyer: { state: '已支付', deeds: { refund } }, firm: { deeds: { start: '去服务' } } },
  3: { buyer: { state: '服务中', deeds: { refund } }, firm: { state: '服务中', deeds: { finish: '确认完成' } } },
  4: { buyer: { deeds: { refund, confirm: '待确认' } }, firm: { state: '待用户确认' } },
  5: { buyer: { deeds: { rate: '去评价' } }, firm: { state: '待评价' } },
  6: { buyer: { state: '已评价' }, firm: { state: '已评价' } },
  7: { buyer: { state: '退款中' }, firm: { deeds: { payBack: '退款申请' } } },
  8: { buyer: { state: '已退款' }, firm: { state: '已退款' } },
}

/** What one side sees and can do; nothing where the app doesn't know the state. */
export function sideOf<Who extends keyof Deed>({ status }: ServiceOrder, who: Who) {
  const { state = '', deeds = {} } = (orderStates[String(status)]?.[who] ?? {}) as Side<Who>
  return { state, deeds: Object.entries(deeds) as [Deed[Who], string][] }
}

/** Shows what a deed has made of an order, until its list loads anew. */
export function moveOn(list: { rows: ServiceOrder[]; markRowMoved: () => void }, { id }: ServiceOrder, status: number) {
  list.rows = list.rows.map((row) => (row.id === id ? { ...row, status } : row))
  list.markRowMoved()
}

export const payment = ({ id: orderid, price: money }: ServiceOrder) => ({
  orderid,
  money,
  order_type: OrderKind.housekeeping,
})
