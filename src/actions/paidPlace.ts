import { JobState } from '@/records/jobState'
import { inOrderCentre, OrderKind } from '@/records/orderKind'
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
  ...Object.fromEntries(inOrderCentre.map((kind) => [kind, orders])),
  [OrderKind.smartOrder]: pageUrl('pages/my/smart_order/smart_order', { type: JobState.done }),
  [OrderKind.takeaway]: takeaways,
  [OrderKind.errand]: takeaways,
  [OrderKind.ticket]: pageUrl('pages/ticket/ticket', { own: 1 }),
  [OrderKind.housekeeping]: 'pages/userModule/housekeeping/housekeepingOrder',
  [OrderKind.jobOffer]: 'pages/recruitment/enterprise/positionManagement',
  [OrderKind.memberShop]: 'pages/Vantel/user/stayGoods',
  [OrderKind.doorsOnCredit]: 'pages/doorDupplyChain/buyWood/orderList',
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
