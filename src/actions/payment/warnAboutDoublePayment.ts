import { askYesNo } from '@/common/feedback'
import { formatRelativeDate } from '@/common/time'
import type { PayType } from '@/records/payType'
import { ensureLoaded } from '@/runtime'
import { getTopPage } from '@/runtime/stack'
import { addUnconfirmedAction, removeUnconfirmedAction } from '@/runtime/unconfirmedActions'
import { store } from '@/store'
import { openOrRefetchPage } from '../openOrRefetchPage'
import { $getUserInfo } from '../user'
import { billsPage, getPaymentStatusPage } from './getPaymentStatusPage'
import { findOrderNumber, hashOrder } from './hashOrder'
import type { Payer } from './payer'
import type { PaymentOutcome, PayOptions } from './payOptions'
import { getPaymentChannel, type PaymentChannel } from './payThroughChannel'
import { getCurrentUserId, getUnconfirmedPayments, isSameOrder, type UnconfirmedPayment } from './unconfirmedPayments'

/** The name of the payment app for each channel. Empty if no app is needed, for example to pay from the balance. */
const paymentAppNames: Record<PaymentChannel, string> = {
  server: '',
  alipay: '支付宝',
  weChat: '微信',
  weChatBrowser: '微信',
  miniProgram: '微信',
}

/** Creates a record of a payment, so that the app can warn users before they pay the same order again. */
export function createUnconfirmedPayment(options: PayOptions, type?: PayType): UnconfirmedPayment {
  const { payer } = options
  // Create the order without a payment type, so that its hash stays the same if the user tries another way to pay.
  const order = options.order()
  const fields = typeof order === 'object' ? order : {}
  const orderNumber = options.orderNumber?.() ?? findOrderNumber(fields)
  const contents = options.contents?.()
  return {
    user: payer ? payer.id() : getCurrentUserId(),
    what: hashOrder(fields, orderNumber),
    contents: contents && hashOrder(contents),
    orderNumber: orderNumber ? String(orderNumber) : undefined,
    app: paymentAppNames[getPaymentChannel(options, type)],
    begun: Date.now(),
    page: getTopPage()?.id,
    ...getPaymentStatusPage(fields.order_type, options),
  }
}

/**
 * Asks for confirmation if the user may already have paid the same order. If an earlier payment got no response, also
 * asks once before the user pays a different order, because the earlier payment may have succeeded without the user
 * knowing.
 */
export async function warnAboutDoublePayment(
  record: UnconfirmedPayment,
  { payer, allowGuests }: PayOptions,
): Promise<'continue' | PaymentOutcome> {
  const unconfirmedPayments = getUnconfirmedPayments(record.user)
  const samePayment = unconfirmedPayments.find((payment) => isSameOrder(payment, record))
  const earlierPayment = samePayment ?? unconfirmedPayments.find(({ lost, passed }) => lost && !passed)
  if (!earlierPayment) return 'continue'

  if (earlierPayment.lost) {
    // Reload the balance, because the question contains it.
    if (!(await ensureLoaded($getUserInfo()))) return 'aborted'
    if (!payer && !allowGuests && !store.login) return 'needsLogin'
  }
  const canOpenStatusPage = Boolean(payer) || store.login || earlierPayment.look !== billsPage
  const shouldPay = await askYesNo(createDoublePaymentDialogText(earlierPayment, { payer, canOpenStatusPage }))
  // `undefined` means that the user has closed the dialog without answering.
  if (shouldPay === undefined) return 'aborted'
  if (!shouldPay) return canOpenStatusPage ? () => openOrRefetchPage(earlierPayment.look) : 'aborted'

  if (!samePayment) {
    // Don't ask about the earlier payment again, unless the user pays the same order.
    addUnconfirmedAction({ ...earlierPayment, passed: true })
  } else if (!earlierPayment.lost && !earlierPayment.done) {
    // The user saw in the payment app that the order is unpaid, so remove the record. Keep the record if the payment
    // has succeeded. Also keep it if the response was lost, because then even the user can't be sure.
    removeUnconfirmedAction(earlierPayment)
  }
  return 'continue'
}

/**
 * Creates the text of a dialog that asks whether to pay despite an earlier payment. If `canOpenStatusPage` is false,
 * the text tells guests to check the earlier payment in the payment app, because they have no bills in this app.
 */
function createDoublePaymentDialogText(
  earlierPayment: UnconfirmedPayment,
  { payer, canOpenStatusPage }: { payer?: Payer; canOpenStatusPage: boolean },
) {
  const { bill, lost: isResponseLost, done: isPaid, app, begun } = earlierPayment
  const statusPageName = canOpenStatusPage ? bill : `${app}账单`
  const cancelText = canOpenStatusPage ? `查看${statusPageName}` : '取消'
  const time = formatRelativeDate(begun / 1000)
  if (isResponseLost) {
    const balance = payer ? '' : `\n当前余额 ¥${store.userInfo.balance || 0}。`
    return {
      title: `${time} 的付款可能已成功`,
      content: `请先查看${statusPageName}，以免重复付款。${balance}`,
      confirmText: '继续付款',
      cancelText,
    }
  }
  if (isPaid) {
    const delayNote = app ? '到账需要一点时间。' : ''
    return {
      title: `${time} 已支付成功`,
      content: `${delayNote}继续支付将再次扣款。`,
      confirmText: '再次支付',
      cancelText,
    }
  }
  return {
    title: `${time} 的${app}支付完成了吗？`,
    content: `如已支付，请勿重复付款。可在${statusPageName}中查看支付结果。`,
    confirmText: '继续付款',
    cancelText,
  }
}
