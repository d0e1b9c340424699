import { SmartOrderState } from '@/records/smartOrderState'
import { orderCentreKinds, OrderKind } from '@/records/orderKind'
import { pageUrl } from '@/runtime/pageUrl'
import type { PageTarget } from './openOrRefetchPage'
import type { Payer } from './payer'

/** Where the user sees what he has paid, and what that is called. */
export interface PaymentStatusPage {
  look: PageTarget
  bill: string
}

const orders: PageTarget = 'pages/my/order/order'
const takeaways: PageTarget = 'pages/wmall/my/list/list'

/** The kinds of orders that stand in a list. Whatever isn't named here is found among the bills, as all payments are. */
const lists: Record<number, PageTarget> = {
  ...Object.fromEntries(orderCentreKinds.map((kind) => [kind, orders])),
  [OrderKind.smartOrder]: pageUrl('pages/my/smart_order/smart_order', { type: SmartOrderState.done }),
  [OrderKind.takeaway]: takeaways,
  [OrderKind.errand]: takeaways,
  [OrderKind.ticket]: pageUrl('pages/ticket/ticket', { own: 1 }),
  [OrderKind.housekeeping]: 'pages/userModule/housekeeping/housekeepingOrder',
  [OrderKind.jobOffer]: 'pages/recruitment/enterprise/positionManagement',
  [OrderKind.memberShop]: 'pages/Vantel/user/stayGoods',
  [OrderKind.doorsOnCredit]: 'pages/doorDupplyChain/buyWood/orderList',
}

/** Finds it by the kind of the order, if its page or payer names no other. */
export function getPaymentStatusPage(
  kind: number | undefined,
  {
    statusPage,
    statusPageName = '订单',
    payer,
  }: { statusPage?: PageTarget | (() => PageTarget); statusPageName?: string; payer?: Payer },
): PaymentStatusPage {
  if (statusPage) return { look: typeof statusPage === 'function' ? statusPage() : statusPage, bill: statusPageName }
  if (payer) return { look: payer.statusPage, bill: payer.statusPageName }
  const list = lists[Number(kind)]
  return list ? { look: list, bill: statusPageName } : { look: 'pages/my/check/check', bill: '账单' }
}
