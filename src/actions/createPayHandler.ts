import { api, getErrorMessage, NoResponseError, type CheckedParams, type Reply, needsLogin } from '@/api'
import type { PaymentMethodParams } from '@/api/replies'
import { recordExternalChange } from '@/api/staleData'
import { showConfirm, askYesNo, toast, toastSuccess } from '@/common/feedback'
import { formatRelativeDate } from '@/common/time'
import { withLoading } from '@/common/withLoading'
import type { WxAppPayOrder } from '@/platform/wechat'
import { canPayWithWeChat, isWeChatBrowser, type WxJsPayParams } from '@/platform/weChatBrowser'
import { OrderKind } from '@/records/orderKind'
import { PayType } from '@/records/payType'
import { emitToTopPage, ensureLoaded, ensurePageLoaded, push, refetchTopPage, createPageCheck } from '@/runtime'
import { callWhenPageIsVisibleOrClosed } from '@/runtime/callWhenPageIsVisibleOrClosed'
import { markInputSent } from '@/runtime/confirmLeave'
import { openLoginPage, openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'
import { removeUnconfirmedAction, sendAndTrackAction, addUnconfirmedAction } from '@/runtime/unconfirmedActions'
import { store } from '@/store'
import { billsPage, getPaymentStatusPage, type PaymentStatusPage } from './getPaymentStatusPage'
import { $navTo } from './navigate'
import { openOrRefetchPage, type PageTarget } from './openOrRefetchPage'
import { $pay, openPageAfterPayment, type AfterPayment } from './pay'
import { waitForOpenId, type Payer } from './payer'
import { requireLogin } from './requireLogin'
import {
  findOrderNumber,
  getCurrentUserId,
  getUnconfirmedPayments,
  hashOrder,
  isSameOrder,
  type UnconfirmedPayment,
} from './unconfirmedPayments'
import { $getUserInfo, waitForUserOnly } from './user'

/** An order of any kind. The type of `createPayHandler` has already checked its fields. */
type PayOrder = Record<string, unknown> & { order_type?: number }

/** Sends an order to the server. If this is an API method, the order must match the method's params. */
type SendOrder<Order> = (order: NoInfer<Order>) => Promise<Reply<unknown>>

/** A payment that the server has prepared for WeChat or Alipay. */
interface PreparedPayment extends WxAppPayOrder {
  /** Parameters for WeChat's built-in browser, or the URL of Alipay's payment page. */
  pay_info?: WxJsPayParams & { url?: string }
}

interface PayOptions<Order = PayOrder> {
  /**
   * Returns the order's request fields. If the order is incomplete, tells the user what is missing and returns
   * undefined.
   */
  order: (type?: PayType) => Order | undefined
  /**
   * Returns the order number. Set this if the payment request identifies an existing order by its id. The app needs the
   * number to warn users who are about to pay twice. This can happen for two reasons:
   *
   * - Another page may also offer to pay for this order, and identify the order by its number.
   * - After a payment from the user's balance, the order may still look unpaid for a moment.
   */
  orderNumber?: () => unknown
  /**
   * Returns what the user is buying, with the same field names as in the request that creates the order. The app
   * compares these fields with those of recent payments, to warn the user before paying twice. The order number isn't
   * enough for this:
   *
   * - If the first payment also created the order, the app doesn't know the order's number.
   * - If the user places the same order again, the new order has a different number.
   */
  contents?: () => Record<string, unknown> | undefined
  /** URL of the page to open after the payment, or a function to call instead. Defaults to the result page. */
  next?: AfterPayment
  /**
   * Sends the payment request. The server then either takes the money itself, or prepares a payment in WeChat or
   * Alipay.
   */
  send?: SendOrder<Order>
  /**
   * Open WeChat Pay directly instead of the operator's mini program. Pass a function to decide this at payment time.
   */
  weChatInApp?: boolean | (() => boolean)
  /**
   * Prepares a payment in WeChat's built-in browser, where the other ways to pay with WeChat don't work. The request
   * includes the payer's `openid`, so the page must call `identifyPayer` when it opens.
   */
  prepareForWeChatBrowser?: SendOrder<Order>
  /**
   * Reserves the purchase before the payment. Returns fields to add to the payment request. If the reservation fails,
   * tells the user why and returns undefined.
   */
  reserve?: (order: NoInfer<Order> & PaymentMethodParams) => Promise<object | undefined>
  /** Asks the server whether the order is still unpaid. Called before the mini program opens. */
  checkUnpaid?: SendOrder<Order>
  /** Allow WeChat payments without a login. */
  allowGuests?: boolean
  /** Account that pays in place of the signed-in user, for example the result of `createTalentPayer()`. */
  payer?: Payer
  /** Page where the user can check whether the order is paid. The default page depends on the order's `order_type`. */
  statusPage?: PageTarget | (() => PageTarget)
  /** Name of the status page in messages to the user, such as "账单" (bills). */
  statusPageName?: string
  /** Text of the loading indicator. */
  loading?: string
}

/**
 * Checks the order if there is no `send`. The order then goes to `payment.CZ_doPay` or the mini program, which have the
 * same params.
 */
type DefaultSendOptions<Order> =
  | { send: SendOrder<Order> }
  | { send?: undefined; order: (type?: PayType) => CheckedParams<'payment.CZ_doPay', NoInfer<Order>> | undefined }

interface PayHandler {
  (type?: PayType, password?: string): Promise<boolean>
  canPay: (type: PayType) => Promise<boolean>
}

/** How long the success message is shown before the next page opens, in milliseconds. */
const readingTime = 1000

/**
 * State of the current payment. The app allows only one payment at a time. After a successful payment, users can't pay
 * again until the next page has opened.
 */
let currentPayment: 'inProgress' | 'paid' | undefined

/**
 * Creates the function that pays an order. Use it for everything that costs money. It prevents double payments after
 * quick taps or a lost response, and sends users without a valid login to the login page and back. The `paywrap` sheet
 * asks for the payment type and then calls the function:
 *
 *     const pay = createPayHandler({
 *       order: () => ({ order_type: OrderKind.housekeeping, orderid: order.id, money: order.price }),
 *       next: pageUrl('pages/my/order/order'),
 *     })
 *     <paywrap v-model:pay-show="paying" is-balance :money="order.price" @do-pay-type="pay" />
 *
 * The order's fields must match `PaymentParams` or, if you set `send`, the params of that method.
 *
 * The function resolves to true if the sheet can close: the payment is over, or the user wants to check an earlier
 * payment first. It resolves to false if the user can try again. Call it without a payment type if `send` takes the
 * money in its own way, such as from stored-value cards.
 */
export function createPayHandler<Order extends object>(
  options: PayOptions<Order> & DefaultSendOptions<Order>,
): PayHandler
export function createPayHandler(options: PayOptions): PayHandler {
  async function pay(type?: PayType, password?: string): Promise<boolean> {
    if (currentPayment) {
      if (currentPayment === 'inProgress') toast('正在付款，请稍等')
      return false
    }
    currentPayment = 'inProgress'
    const page = getTopPage()
    let outcome: PaymentOutcome
    try {
      outcome = await processPayment(options, type, password)
    } finally {
      currentPayment = undefined
    }
    if (outcome === 'aborted') return false
    if (outcome === 'needsLogin') {
      const isLoggedIn = await openLoginAndWait(page, options.payer?.openLogin)
      if (!isLoggedIn) return false
      return isWeChatOrAlipay(type) ? pay(type) : remindToPayAfterLogin()
    }
    currentPayment = 'paid'
    // Don't wait for the next page, so that the payment sheet closes immediately.
    void Promise.resolve(outcome()).finally(() => (currentPayment = undefined))
    return true
  }

  /**
   * Returns whether the order is complete, and tells the user what is missing if not. `paywrap` calls this function
   * before it asks for the payment password.
   */
  const canPay = async (type: PayType) => {
    const isLoaded = await ensureOrderDataLoaded(options.payer)
    return isLoaded && Boolean(options.order(type))
  }
  return Object.assign(pay, { canPay })
}

/**
 * Reminds users after a login that they still have to pay. The login can be so quick that they believe the payment has
 * succeeded. Returns false, which keeps the payment sheet open.
 */
export function remindToPayAfterLogin() {
  const duration = 4000
  toast('登录成功，刚才的订单尚未支付', duration)
  return false
}

/** Whether the user confirms the payment in WeChat or Alipay. All other payment types take the money immediately. */
const isWeChatOrAlipay = (type?: PayType) =>
  type === PayType.weChat || type === PayType.alipay || type === PayType.inWeChat

/**
 * Result of a payment attempt: the reason why nothing was paid, or a function that shows the result or opens the next
 * page.
 */
type PaymentOutcome = 'aborted' | 'needsLogin' | (() => unknown)

/** Payment outcome if there is nothing left to do, because the result page or the mini program is already open. */
const doNothing = () => {}

type PaymentChannel = 'server' | 'alipay' | 'weChat' | 'weChatBrowser' | 'miniProgram'

/** Returns where the user pays: on the server (for example from the balance), or in one of the payment apps. */
function getPaymentChannel({ prepareForWeChatBrowser, weChatInApp }: PayOptions, type?: PayType): PaymentChannel {
  if (!isWeChatOrAlipay(type)) return 'server'
  if (type === PayType.alipay) return 'alipay'
  if (type === PayType.inWeChat) return 'weChat'
  // With `PayType.weChat`, the app decides how to open WeChat.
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

/** Runs all checks that prevent failed and double payments, and then pays through the right channel. */
async function processPayment(options: PayOptions, type?: PayType, password?: string): Promise<PaymentOutcome> {
  const { payer, allowGuests, reserve, prepareForWeChatBrowser } = options
  // People who open a payment link may not have the app, so don't tell them to pay there.
  const isPaymentLink = prepareForWeChatBrowser !== undefined
  if (isPaymentLink && !canPayWithWeChat()) {
    toast('请在微信中打开此链接付款')
    return 'aborted'
  }

  const isGuest = () => !(payer ? payer.id() : store.login)
  const canPayAsGuest = type === PayType.weChat && allowGuests
  if (isGuest() && !canPayAsGuest) return 'needsLogin'

  const page = getTopPage()
  const isStillHere = createPageCheck()
  if (!(await ensureOrderDataLoaded(payer))) return 'aborted'
  const channel = getPaymentChannel(options, type)
  // Ask before creating the order, because a guest's order can't contain coupons or cards.
  if (channel === 'miniProgram' && allowGuests && !(await confirmGuestPayment())) return 'aborted'

  const order = options.order(type)
  if (!order) return 'aborted'
  const fields: PayOrder = { ...order }
  if (type) fields.type = type
  if (type === PayType.balance) fields.password = password
  if (channel === 'weChatBrowser') {
    fields.type = PayType.inWeChat
    fields.openid = await withLoading(waitForOpenId())
  }

  const record = createUnconfirmedPayment(options, type, order.order_type)
  const answer = await warnAboutDoublePayment(record, options)
  if (answer !== 'continue') return answer

  // Check the login first, because neither the mini program nor the reservation reports an expired login.
  if ((channel === 'miniProgram' || reserve) && !allowGuests) {
    if (!(await reloadUserBeforePayment())) return 'aborted'
    if (isGuest()) return 'needsLogin'
  }
  if (reserve) {
    const reservedFields = await reserve(fields)
    if (!reservedFields || !isStillHere()) return 'aborted'
    Object.assign(fields, reservedFields)
  }

  const payment = { options, type, fields, record, isStillHere }
  const outcome = await payThroughChannel(payment, channel)
  // The order now contains the user's input, such as a long note, so the app no longer has to warn about losing it.
  if (typeof outcome === 'function') markInputSent(page)
  return outcome
}

function payThroughChannel(payment: CheckedPayment, channel: PaymentChannel) {
  if (channel === 'miniProgram') return payInMiniProgram(payment)
  if (channel === 'server') return payOnServer(payment)
  return payInWeChatOrAlipay(payment, channel)
}

/** Returns the name of the app in which the user pays, or `''` if the user pays with neither WeChat nor Alipay. */
function getPaymentAppName(type?: PayType) {
  if (!isWeChatOrAlipay(type)) return ''
  return type === PayType.alipay ? '支付宝' : '微信'
}

/** Creates a record of a payment, so that the app can warn users before they pay the same order again. */
function createUnconfirmedPayment(options: PayOptions, type?: PayType, orderKind?: number): UnconfirmedPayment {
  const { payer } = options
  // Create the order without a payment type, so that its hash stays the same if the user tries another way to pay.
  const order = options.order() ?? {}
  const orderNumber = options.orderNumber?.() ?? findOrderNumber(order)
  const contents = options.contents?.()
  return {
    user: payer ? payer.id() : getCurrentUserId(),
    what: hashOrder(order, orderNumber),
    contents: contents && hashOrder(contents),
    orderNumber: orderNumber ? String(orderNumber) : undefined,
    app: getPaymentAppName(type),
    begun: Date.now(),
    page: getTopPage()?.id,
    ...getPaymentStatusPage(orderKind, options),
  }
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

async function payOnServer({ options, type, fields, record, isStillHere }: CheckedPayment): Promise<PaymentOutcome> {
  const { send = api.payment.CZ_doPay as SendOrder<PayOrder>, loading, next } = options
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
    await openPageAfterPayment(isStillHere, fields.order_type ?? OrderKind.goods, next)
  }
}

async function payInWeChatOrAlipay(
  { options, fields, record, isStillHere }: CheckedPayment,
  channel: 'alipay' | 'weChat' | 'weChatBrowser',
): Promise<PaymentOutcome> {
  const { send = api.payment.CZ_doPay as SendOrder<PayOrder>, prepareForWeChatBrowser, next, loading } = options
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
 * Waits until the page has loaded. Also waits for the app's user, unless another account pays. Otherwise, the order
 * could lack its price or its buyer.
 */
function ensureOrderDataLoaded(payer?: Payer) {
  if (payer) return ensurePageLoaded()
  return ensurePageLoaded(waitForUserOnly())
}

/**
 * Reloads the user's data, such as the balance. If the login has expired on the server, this also clears `store.login`.
 * Returns false if the payment must stop, because there is no response or the user has left the page.
 */
const reloadUserBeforePayment = () => ensureLoaded($getUserInfo())

/** Asks users with an expired login whether to log in or to pay as a guest. Returns whether to continue the payment. */
async function confirmGuestPayment() {
  if (store.login && !(await reloadUserBeforePayment())) return false
  // The login page deletes an expired login. If the user then goes back without logging in, `hasUser` still returns
  // true.
  const isLoginExpired = !store.login && store.hasUser()
  if (!isLoginExpired) return true

  const wantsLogin = await askYesNo({
    title: '登录已过期',
    content: '登录后支付，可使用您的卡券。',
    confirmText: '去登录',
    cancelText: '不登录，直接支付',
  })
  if (wantsLogin) void openLoginPage()
  // If the user closes the dialog without an answer, `wantsLogin` is undefined and the payment stops.
  const wantsToPayAsGuest = wantsLogin === false
  return wantsToPayAsGuest
}

/**
 * Returns whether the user is logged in and has a payment password. If not, opens the login page or the page for
 * setting a payment password.
 */
export async function ensurePaymentPasswordIsSet() {
  if (!(await requireLogin())) return false
  // Reload the user's data, because the password or the balance may have changed on another phone. `$getUserInfo`
  // ignores errors, so also ensure that the store contains the data. Otherwise, the password would seem to be missing.
  const isUserLoaded = await ensureLoaded(waitForUserOnly(), $getUserInfo())
  if (!isUserLoaded) return false
  const hasPassword = Number(store.userInfo.pay_password) === 1
  if (!hasPassword) void push('pages/my/set/paypasd/paypasd')
  return hasPassword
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

/**
 * Asks for confirmation if the user may already have paid the same order. If an earlier payment got no response, also
 * asks once before the user pays a different order, because the earlier payment may have succeeded without the user
 * knowing.
 */
async function warnAboutDoublePayment(
  record: UnconfirmedPayment,
  { payer, allowGuests }: PayOptions,
): Promise<'continue' | PaymentOutcome> {
  const unconfirmedPayments = getUnconfirmedPayments(record.user)
  const samePayment = unconfirmedPayments.find((payment) => isSameOrder(payment, record))
  const earlierPayment = samePayment ?? unconfirmedPayments.find(({ lost, passed }) => lost && !passed)
  if (!earlierPayment) return 'continue'

  if (earlierPayment.lost) {
    // Reload the balance, because the question contains it.
    if (!(await reloadUserBeforePayment())) return 'aborted'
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
