import { orderCentreKinds } from '@/records/order'
import { pageUrl } from '@/runtime/address'
import type { Place } from './lookAt'
import type { Payer } from './payer'

/** Where the user sees what he has paid, and what that is called. */
export interface PaidPlace {
  look: Place
  bill: string
}

const orders: Place = 'pages/my/order/order'
const takeaways: Place = 'pages/wmall/my/list/list'

/** The kinds of orders that stand in a list. Whatever isn't named here is found among the bills, as all payments are. */
const lists: Record<number, Place> = {
  ...Object.fromEntries(orderCentreKinds.map((kind) => [kind, orders])),
  8: 'pages/my/smart_order/smart_order',
  10: takeaways,
  11: takeaways,
  18: pageUrl('pages/ticket/ticket', { own: 1 }),
  20: 'pages/userModule/housekeeping/housekeepingOrder',
  22: 'pages/recruitment/enterprise/positionManagement',
  23: 'pages/Vantel/user/stayGoods',
  30: 'pages/doorDupplyChain/buyWood/orderList',
}

/** Finds it by the kind of the order, if its page or payer names no other. */
export function paidPlace(
  kind: number | undefined,
  { look, bill = '订单', payer }: { look?: Place | (() => Place); bill?: string; payer?: Payer },
): PaidPlace {
  if (look) return { look: typeof look === 'function' ? look() : look, bill }
  if (payer) return { look: payer.look, bill: payer.bill }
  const list = lists[Number(kind)]
  return list ? { look: list, bill } : { look: 'pages/my/check/check', bill: '账单' }
}
