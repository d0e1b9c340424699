import { api, getErrorMessage, NoResponseError, type Reply, needsLogin } from '@/api'
import { recordExternalChange } from '@/api/staleData'
import { showConfirm, toast, toastSuccess } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import type { WxAppPayOrder } from '@/platform/wechat'
import { isWeChatBrowser, type WxJsPayParams } from '@/platform/weChatBrowser'
import { OrderKind } from '@/records/orderKind'
import { PayType } from '@/records/payType'
import { emitToTopPage, refetchTopPage } from '@/runtime'
import { callWhenPageIsVisibleOrClosed } from '@/runtime/callWhenPageIsVisibleOrClosed'
import { addUnconfirmedAction, sendAndTrackAction } from '@/runtime/unconfirmedActions'
import { $navTo } from '../navigate'
import { openOrRefetchPage } from '../openOrRefetchPage'
import { $getUserInfo } from '../user'
import type { PaymentStatusPage } from './getPaymentStatusPage'
import { $pay, openPageAfterPayment } from './pay'
import type { PaymentOutcome, PayOptions, PayOrder, SendOrder } from './payOptions'
import { getUnconfirmedPayments, type UnconfirmedPayment } from './unconfirmedPayments'

/** A payment that the server has prepared for WeChat or Alipay. */
interface PreparedPayment extends WxAppPayOrder {
  /** Parameters for WeChat's built-in browser, or the URL of Alipay's payment page. */
  pay_info?: WxJsPayParams & { url?: string }
}

/** How long the success message is shown before the next page opens, in milliseconds. */
const readingTime = 1000

/** Payment outcome if there is nothing left to do, because the result page or the mini program is already open. */
const doNothing = () => {}

export type PaymentChannel = 'server' | 'alipay' | 'weChat' | 'weChatBrowser' | 'miniProgram'

/**
 * Returns what handles the payment: only the server (for example if the user pays from the balance), or also one of the
 * payment apps. Don't add a `default` case, so that TypeScript reports new payment types that are missing here.
 */
export function getPaymentChannel(options: PayOptions, type?: PayType): PaymentChannel {
  switch (type) {
    case undefined:
    case PayType.balance:
    case PayType.talentWallet:
      return 'server'
    case PayType.alipay:
      return 'alipay'
    case PayType.inWeChat:
      return 'weChat'
    case PayType.weChat:
      return chooseWeChatChannel(options)
  }
}

/** Returns how the user pays with WeChat: in WeChat's own browser, in the WeChat app, or in the mini program. */
function chooseWeChatChannel({ prepareForWeChatBrowser, weChatInApp }: PayOptions) {
  const supportsWeChatBrowser = prepareForWeChatBrowser !== undefined
  if (supportsWeChatBrowser && isWeChatBrowser()) return 'weChatBrowser'
  const opensWeChatDirectly = typeof weChatInApp === 'function' ? weChatInApp() : weChatInApp
  return opensWeChatDirectly ? 'weChat' : 'miniProgram'
}

/** A payment that has passed all checks. */
interface CheckedPayment {
  options: PayOptions
  type?: PayType
  /** Fields of the payment request: the order and the payment type. */
  fields: PayOrder
  /** Record of this payment, which the app keeps to warn the user before a second payment. */
  record: UnconfirmedPayment
  isStillHere: () => boolean
}

/** Returns the URL of the page to open after a successful payment, or the function to call instead. */
const getNextPageOrAction = ({ options: { next }, type }: CheckedPayment) =>
  typeof next === 'function' ? () => next(type) : next

export function payThroughChannel(payment: CheckedPayment, channel: PaymentChannel) {
  if (channel === 'miniProgram') return payInMiniProgram(payment)
  if (channel === 'server') return payOnServer(payment)
  return payInWeChatOrAlipay(payment, channel)
}

async function payInMiniProgram({ options, fields, record, isStillHere }: CheckedPayment): Promise<PaymentOutcome> {
  const { checkUnpaid, loading } = options
  if (checkUnpaid) {
    const reply = await waitForPaymentReply(checkUnpaid(fields), loading)
    if (typeof reply === 'string') return reply
  }
  if (!isStillHere()) return 'aborted'

  const undoRecord = addUnconfirmedAction(record)
  const opened = await $pay.appletPay(fields)
  if (!opened) {
    undoRecord()
    return 'aborted'
  }
  if (opened === 'paid') addUnconfirmedAction({ ...record, done: true })
  return doNothing
}

async function payOnServer(payment: CheckedPayment): Promise<PaymentOutcome> {
  const { options, type, fields, record, isStillHere } = payment
  const { send = api.payment.CZ_doPay as SendOrder<PayOrder>, loading } = options
  const sendRequest = () => waitForPaymentReply(send(fields), loading)
  let reply: Awaited<ReturnType<typeof waitForPaymentReply>>
  try {
    reply = await sendAndTrackAction(record, sendRequest, (result) => (typeof result === 'string' ? 0 : result.code))
  } catch (error) {
    if (!(error instanceof NoResponseError)) throw error
    return () => void showUnknownPaymentResult(record)
  }
  if (typeof reply === 'string') return reply

  // For payments without a type, the server returns a specific success message.
  const successMessage = type ? '支付成功' : getErrorMessage(reply, '支付成功')
  return async () => {
    toastSuccess(successMessage)
    void $getUserInfo()
    // If the user has opened another page meanwhile, reload it, because it may still show the order as unpaid.
    if (!isStillHere()) refetchTopPage()
    await new Promise((resolve) => setTimeout(resolve, readingTime))
    // Users who have left the payment page can return to it, so warn them before they pay again. Also warn them if the
    // order existed before the payment, because it may still look unpaid for a moment.
    const canPayAgain = !isStillHere() || isExistingOrder(fields, record.orderNumber)
    if (canPayAgain) addUnconfirmedAction({ ...record, done: true })
    await openPageAfterPayment(isStillHere, fields.order_type ?? OrderKind.goods, getNextPageOrAction(payment))
  }
}

async function payInWeChatOrAlipay(
  payment: CheckedPayment,
  channel: 'alipay' | 'weChat' | 'weChatBrowser',
): Promise<PaymentOutcome> {
  const { options, fields, record, isStillHere } = payment
  const { send = api.payment.CZ_doPay as SendOrder<PayOrder>, prepareForWeChatBrowser, loading } = options
  const prepare = channel === 'weChatBrowser' && prepareForWeChatBrowser ? prepareForWeChatBrowser : send
  // If there is no response, this throws an error and ends the payment. No money has moved yet, so the user can simply
  // try again.
  const reply = await waitForPaymentReply(prepare(fields), loading)
  if (typeof reply === 'string') return reply
  // A user who has left the page no longer wants to pay. No money has moved yet.
  if (!isStillHere()) return 'aborted'

  const prepared = reply.data as PreparedPayment | null
  const alipayPageUrl = channel === 'alipay' && prepared?.pay_info?.url
  if (alipayPageUrl) {
    const isRecorded = getUnconfirmedPayments(record.user).some(({ what }) => what === record.what)
    // If there is a record of an earlier attempt to pay this order, replace it. The response to that attempt may have
    // been lost, and the app keeps such records much longer than others.
    if (isRecorded) addUnconfirmedAction(record)
    return () => {
      $navTo(alipayPageUrl)
      // The user pays on the new page, so the order may have changed when the user comes back.
      callWhenPageIsVisibleOrClosed(record.page, recordExternalChange)
    }
  }

  const orderKind = fields.order_type ?? OrderKind.goods
  const next = getNextPageOrAction(payment)
  const openPaymentApp = () => {
    if (channel === 'alipay') return $pay.alipay(reply, orderKind, next)
    if (channel === 'weChatBrowser') return $pay.browserPay(prepared?.pay_info, orderKind, next)
    return $pay.wxpay(prepared, orderKind, next)
  }
  const undoRecord = addUnconfirmedAction(record)
  const isPaid = await openPaymentApp()
  if (isPaid === false) {
    undoRecord()
    return 'aborted'
  }
  // If the payment app doesn't know the result, `isPaid` is undefined or null, and the payment stays unconfirmed. After
  // a successful payment, mark the record as done instead of deleting it, because the order looks unpaid until the
  // server has registered the payment.
  if (isPaid === true) addUnconfirmedAction({ ...record, done: true })
  return doNothing
}

/**
 * Whether a payment is for an existing order, which has a number or an id. Otherwise, the payment creates the order.
 */
const isExistingOrder = ({ orderid, order_id, orderId }: PayOrder, orderNumber?: string) =>
  [orderNumber, orderid, order_id, orderId].some(Boolean)

/**
 * Waits for the reply to a payment request and returns it if the request succeeded. Otherwise, returns "needsLogin", or
 * shows the server's error message, reloads the page and returns "aborted". Throws an error if there is no response.
 */
async function waitForPaymentReply(
  request: Promise<Reply<unknown>>,
  loading = '',
): Promise<Reply<unknown> | 'needsLogin' | 'aborted'> {
  const reply = await withLoading(request, loading)
  if (reply.code === 1) return reply
  if (needsLogin(reply)) return 'needsLogin'
  toast(getErrorMessage(reply, '支付失败'))
  // The order may have been paid or cancelled meanwhile.
  refetchTopPage()
  return 'aborted'
}

/**
 * Tells the user that a payment without a response may have succeeded, and offers to open the page where the user can
 * check. Also reloads the balance and the current page.
 */
async function showUnknownPaymentResult({ look: statusPage, bill: statusPageName }: PaymentStatusPage) {
  void $getUserInfo()
  // Pages reload their data on the "show" event.
  emitToTopPage('show')
  const opensStatusPage = await showConfirm({
    title: '支付结果未知',
    content: `网络不太好，可能已扣款。请先查看${statusPageName}和余额，以免重复付款。`,
    confirmText: `查看${statusPageName}`,
    cancelText: '知道了',
  })
  if (opensStatusPage) await openOrRefetchPage(statusPage)
}
