import { orderCentreKinds, OrderKind } from '@/records/orderKind'
import { SmartOrderState } from '@/records/smartOrderState'
import { pageUrl } from '@/runtime/pageUrl'
import type { PageTarget } from '../openOrRefetchPage'
import type { Payer } from './payer'

/**
 * The page where users can check whether they have paid. The field names must stay, because saved payment records use
 * the same ones.
 */
export interface PaymentStatusPage {
  /** The page to open. */
  look: PageTarget
  /** Name of the page in messages to the user, such as "订单" (orders) or "账单" (bills). */
  bill: string
}

interface StatusPageOptions {
  statusPage?: PageTarget | (() => PageTarget)
  statusPageName?: string
  payer?: Payer
}

/** The list of all payments. It requires a login. */
export const billsPage: PageTarget = 'pages/my/check/check'
const orderListPage: PageTarget = 'pages/my/order/order'
const takeawayListPage: PageTarget = 'pages/wmall/my/list/list'

/** The order list for each kind of order that has one. Orders of other kinds only appear in the user's bills. */
const orderPagesByKind: Record<number, PageTarget> = {
  ...Object.fromEntries(orderCentreKinds.map((kind) => [kind, orderListPage])),
  [OrderKind.smartOrder]: pageUrl('pages/my/smart_order/smart_order', { type: SmartOrderState.done }),
  [OrderKind.takeaway]: takeawayListPage,
  [OrderKind.errand]: takeawayListPage,
  [OrderKind.ticket]: pageUrl('pages/ticket/ticket', { own: 1 }),
  [OrderKind.housekeeping]: 'pages/userModule/housekeeping/housekeepingOrder',
  [OrderKind.jobOffer]: 'pages/recruitment/enterprise/positionManagement',
  [OrderKind.memberShop]: 'pages/Vantel/user/stayGoods',
  [OrderKind.doorsOnCredit]: 'pages/doorDupplyChain/buyWood/orderList',
}

/**
 * Returns the page where the user can check a payment: `statusPage` if it's set, or else a page that depends on the
 * payer and the kind of order.
 */
export function getPaymentStatusPage(
  orderKind: number | undefined,
  { statusPage, statusPageName = '订单', payer }: StatusPageOptions,
): PaymentStatusPage {
  if (statusPage) {
    const page = typeof statusPage === 'function' ? statusPage() : statusPage
    return { look: page, bill: statusPageName }
  }
  if (payer) return { look: payer.statusPage, bill: payer.statusPageName }
  const orderPage = orderPagesByKind[Number(orderKind)]
  if (orderPage) return { look: orderPage, bill: statusPageName }
  return { look: billsPage, bill: '账单' }
}
