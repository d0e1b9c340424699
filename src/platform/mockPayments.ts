import { common } from '@/api'
import { showConfirm } from '@/common/feedback'
import { OrderKind } from '@/records/orderKind'
import { replace } from '@/runtime'
import { parseUrl, type Query } from '@/runtime/pageUrl'

/*
 * Mocks of the payment apps in the browser. They aren't in `wechat.ts`, because the home tab loads that file but needs
 * no payments.
 */

/** A payment that the local server has recorded. */
export interface MockPayment {
  order_id: number
}

/**
 * How long the mocked payment app takes to open, in ms. Like a real payment app, it opens slowly enough for an
 * impatient user to tap the page below again.
 */
const openingTime = 500

/**
 * Shows an order in a sheet that mocks a payment app. If the user pays, the local server records the payment, and this
 * function returns it. Returns undefined if the user cancels.
 */
export async function payInMockSheet(title: string, order: Record<string, unknown>): Promise<MockPayment | undefined> {
  await new Promise((resolve) => setTimeout(resolve, openingTime))
  const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/MockPaymentSheet.vue')])
  // The user may tap the payment button again if there was no response. This id tells the server that it's the same
  // payment.
  const sheet_id = `${Date.now()}-${Math.random()}`
  // The local server mocks the payment apps under the path `/standin`.
  const askServer = (action: 'price' | 'pay') => common.post(`/standin/${action}`, { ...order, sheet_id })
  return openSheet<MockPayment | undefined>(sheet.default, { title, order, askServer })
}

/** Mocks the payment page of the operator's mini program. For any other page, only shows a message with its path. */
export async function runMockMiniProgram(miniProgramId: string, path: string) {
  const { path: page, query } = parseUrl(path)
  if (page !== 'pages/pay/pay') {
    await showConfirm({ title: '微信小程序', content: `${miniProgramId}\n${path}`, cancelText: false })
    return 'cancelled'
  }
  const payment = await payInMockSheet('微信小程序', query)
  if (!payment) return 'cancelled'
  showMockPaymentResult(query, payment)
  return 'paid'
}

/** Opens the page that the user sees after a mocked payment. The real mini program shows the result itself. */
function showMockPaymentResult(order: Query, payment: MockPayment) {
  const { order_type, orderid, school_type, payment_order, order_number, token } = order
  if (Number(order_type) === OrderKind.takeaway) {
    // This is the list of takeaway orders, where the user sees when the meal arrives.
    void replace('pages/wmall/my/list/list')
    return
  }
  // Payments for an order or a card have at least one of these fields. Without them, the user pays a shop directly.
  const hasOrderOrCard = order_type || orderid || school_type || payment_order || order_number
  if (hasOrderOrCard) {
    void replace('pages/publicPage/successpay', { type: order_type })
    return
  }
  // With an order id, the success page lets the user rate the shop. Guests have no token and can't rate shops.
  const orderIdToRate = token && payment.order_id
  void replace('pages/publicPage/successpay', { type: OrderKind.scanToPay, order_id: orderIdToRate })
}
