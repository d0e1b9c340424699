import { api, getErrorMessage, NoResponseError, type Reply, needsLogin } from '@/api'
import { showConfirm, askYesNo, toast, toastSuccess } from '@/common/feedback'
import { storage } from '@/common/storage'
import { formatRelativeDate } from '@/common/time'
import { withLoading } from '@/common/withLoading'
import type { WxAppPayOrder } from '@/platform/wechat'
import { isWeChatBrowser, type WxJsPayParams } from '@/platform/weChatBrowser'
import { OrderKind } from '@/records/orderKind'
import { PayType } from '@/records/payType'
import { emitToTopPage, ensureLoaded, ensurePageLoaded, push, refetchTopPage, createPageCheck } from '@/runtime'
import { store } from '@/store'
import { openOrRefetchPage, type PageTarget } from './openOrRefetchPage'
import { $navTo } from './navigate'
import { getPaymentStatusPage, type PaymentStatusPage } from './getPaymentStatusPage'
import { $pay, openPaymentResult, type AfterPayment } from './pay'
import type { Payer } from './payer'
import { openLoginPage, openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'
import {
  removeUnconfirmedAction,
  sendAndTrack,
  markActionDone,
  addUnconfirmedAction,
} from '@/runtime/unconfirmedActions'
import { requireLogin } from './requireLogin'
import { getUnconfirmedPayments, hashOrder, type UnconfirmedPayment } from './unconfirmedPayments'
import { $getUserInfo, waitForUser } from './user'

type PayOrder = Record<string, unknown> & { order_type?: number }

/** A payment that the server has prepared for WeChat or Alipay. */
interface PreparedPayment extends WxAppPayOrder {
  /** Parameters for WeChat's built-in browser, or the URL of Alipay's payment page. */
  pay_info?: WxJsPayParams & { url?: string }
}

interface PayOptions {
  /** Returns the order's request fields, or undefined if something is missing and the page has told the user so. */
  order: (type?: PayType) => PayOrder | undefined
  /**
   * Returns the order number. Needed if this page identifies the order by its id but another page uses the number, so
   * that the app recognizes an order that may already be paid.
   */
  orderNumber?: () => unknown
  /** URL of the page that opens after the payment, or a function to call instead. Defaults to the result page. */
  next?: AfterPayment
  /** Asks the server to take the payment, or to prepare it for WeChat or Alipay. */
  send?: (order: PayOrder) => Promise<Reply<unknown>>
  /** Open WeChat Pay directly instead of the operator's mini program. A function is called when the user pays. */
  weChatInApp?: boolean | (() => boolean)
  /**
   * Prepares the payment if the page runs in WeChat's built-in browser, where the other ways to pay with WeChat don't
   * work. The request includes the payer's `openid`, so the page must call `identifyPayer` when it opens.
   */
  prepareForWeChatBrowser?: (order: PayOrder) => Promise<Reply<unknown>>
  /**
   * Reserves the purchase before any money moves. Returns additional order fields, or undefined if the reservation has
   * failed and the user has been told why.
   */
  reserve?: (order: PayOrder) => Promise<Record<string, unknown> | undefined>
  /** Asks the server whether the order is still unpaid, before the mini program opens. */
  checkUnpaid?: (order: PayOrder) => Promise<Reply<unknown>>
  /** Allow WeChat payments without a login. */
  allowGuests?: boolean
  /** The account that pays, if it isn't the app's own user: `createTalentPayer()`. */
  payer?: Payer
  /** Page where the user can check whether the order is paid. By default, it depends on the order's `order_type`. */
  statusPage?: PageTarget | (() => PageTarget)
  /** What the status page shows, such as "余额" (balance). Messages to the user contain this word. */
  statusPageName?: string
  /** Text of the loading indicator. */
  loading?: string
}

const readingTime = 1000

/**
 * State of the current payment. The app allows only one payment at a time. A successful payment blocks further payments
 * until the next page has opened.
 */
let currentPayment: 'inProgress' | 'paid' | undefined

/**
 * Creates the function that pays an order. Use it for everything that costs money. It prevents double payments after
 * quick taps or a lost response, and sends users without a valid login to the login page and back. The `paywrap` sheet
 * asks for the payment type and then calls the function:
 *
 *     const pay = createPayHandler({
 *       order: () => ({ order_type: OrderKind.membership, money: plan.price, vip_time: plan.seconds }),
 *       next: pageUrl('pages/my/order/order'),
 *     })
 *     <paywrap v-model:pay-show="paying" is-balance :money="plan.price" @do-pay-type="pay" />
 *
 * The function resolves to true if the sheet can close: the payment is over, or the user wants to check an earlier
 * payment first. It resolves to false if the user can try again. Call it without a payment type if `send` takes the
 * money in its own way, such as from stored-value cards.
 */
export function createPayHandler(options: PayOptions) {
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
      return isPaidInOtherApp(type) ? pay(type) : toastStillUnpaid()
    }
    currentPayment = 'paid'
    // Don't wait for the next page, so that the payment sheet closes immediately.
    void Promise.resolve(outcome()).finally(() => (currentPayment = undefined))
    return true
  }

  /**
   * Whether the order is complete. If not, tells the user why. `paywrap` calls this before it asks for the password.
   */
  const canPay = async (type: PayType) => {
    const isLoaded = await ensurePageAndUserLoaded(options.payer)
    return isLoaded && Boolean(options.order(type))
  }
  return Object.assign(pay, { canPay })
}

/**
 * Tells the user after a login that the order is still unpaid. The login can be so quick that the user believes the
 * payment was successful.
 */
export function toastStillUnpaid() {
  toast('登录成功，刚才的订单尚未支付', 4000)
  return false
}

/** WeChat and Alipay show the amount again before the user pays. All other payment types take the money immediately. */
const isPaidInOtherApp = (type?: PayType) =>
  type === PayType.weChat || type === PayType.alipay || type === PayType.inWeChat

/** Result of a payment attempt. After a finished payment, this is a function that opens the next page. */
type PaymentOutcome = 'aborted' | 'needsLogin' | (() => unknown)

/** Used if nothing has to follow a payment, because the result is already visible or the mini program shows it. */
const doNothing = () => {}

type PaymentChannel = 'server' | 'alipay' | 'weChat' | 'weChatBrowser' | 'miniProgram'

function getPaymentChannel({ prepareForWeChatBrowser, weChatInApp }: PayOptions, type?: PayType): PaymentChannel {
  if (!isPaidInOtherApp(type)) return 'server'
  if (type === PayType.alipay) return 'alipay'
  if (type === PayType.inWeChat) return 'weChat'
  if (prepareForWeChatBrowser && isWeChatBrowser()) return 'weChatBrowser'
  const opensWeChat = typeof weChatInApp === 'function' ? weChatInApp() : weChatInApp
  return opensWeChat ? 'weChat' : 'miniProgram'
}

/** A payment that has passed all checks. */
interface CheckedPayment {
  options: PayOptions
  type?: PayType
  /** Request fields, including the payment type. */
  fields: PayOrder
  /** Describes the payment until its result is known, in case the user tries to pay the order again. */
  record: UnconfirmedPayment
  isStillHere: () => boolean
}

/** Runs all checks that prevent failed and double payments, and then pays through the right channel. */
async function processPayment(options: PayOptions, type?: PayType, password?: string): Promise<PaymentOutcome> {
  const { payer, allowGuests, reserve } = options
  const isGuest = () => !(payer ? payer.id() : store.login)
  const canPayAsGuest = type === PayType.weChat && allowGuests
  if (isGuest() && !canPayAsGuest) return 'needsLogin'

  const isStillHere = createPageCheck()
  if (!(await ensurePageAndUserLoaded(payer))) return 'aborted'
  const channel = getPaymentChannel(options, type)
  // Do this before calling `order`, because a guest's order can't contain coupons or cards.
  if (channel === 'miniProgram' && allowGuests && !(await confirmGuestPayment())) return 'aborted'

  const order = options.order(type)
  if (!order) return 'aborted'
  const fields: PayOrder = { ...order }
  if (type) fields.type = type
  if (type === PayType.balance) fields.password = password
  if (channel === 'weChatBrowser') {
    fields.type = PayType.inWeChat
    fields.openid = storage.get('openid') ?? ''
  }

  const record = createPaymentRecord(options, type, order.order_type)
  const answer = await confirmRepeatedPayment(record, options)
  if (answer !== 'continue') return answer

  // Neither the mini program nor the reservation reports an expired login, so check it first.
  if ((channel === 'miniProgram' || reserve) && !allowGuests) {
    if (!(await ensureUserReloaded())) return 'aborted'
    if (isGuest()) return 'needsLogin'
  }
  if (reserve) {
    const reservedFields = await reserve(fields)
    if (!reservedFields || !isStillHere()) return 'aborted'
    Object.assign(fields, reservedFields)
  }

  const payment = { options, type, fields, record, isStillHere }
  if (channel === 'miniProgram') return payInMiniProgram(payment)
  if (channel === 'server') return payOnServer(payment)
  return payInOtherApp(payment, channel)
}

function createPaymentRecord(options: PayOptions, type?: PayType, orderKind?: number): UnconfirmedPayment {
  const { order, orderNumber, payer } = options
  return {
    // The user's profile may not have loaded yet, but `storage` still contains the id.
    user: payer ? payer.id() : (store.userInfo.id ?? storage.get('user_id')),
    // Some orders contain the payment type. Leave it out, so that the order is recognized if the user pays another way.
    what: hashOrder(order() ?? {}, orderNumber?.()),
    app: type === PayType.alipay ? '支付宝' : '微信',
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
  // The server can tell whether this order is paid, so there is no need to ask the user before the next attempt.
  if (checkUnpaid) removeUnconfirmedAction(record)
  const opened = await $pay.appletPay(fields)
  if (!opened) {
    undoRecord()
    return 'aborted'
  }
  if (opened === 'paid') markActionDone(record, isStillHere)
  return doNothing
}

async function payOnServer({ options, type, fields, record, isStillHere }: CheckedPayment): Promise<PaymentOutcome> {
  const { send = api.payment.CZ_doPay, loading, next } = options
  const sendRequest = () => waitForPaymentReply(send(fields), loading)
  let reply: Awaited<ReturnType<typeof waitForPaymentReply>>
  try {
    reply = await sendAndTrack(record, sendRequest, (result) => (typeof result === 'string' ? 0 : result.code))
  } catch (error) {
    if (!(error instanceof NoResponseError)) throw error
    return () => void showUnknownPaymentResult(record)
  }
  if (typeof reply === 'string') return reply

  // If `send` takes the money in its own way, show the server's message.
  const successMessage = type ? '支付成功' : getErrorMessage(reply, '支付成功')
  return async () => {
    toastSuccess(successMessage)
    void $getUserInfo()
    // The user may have opened another page in the meantime, which still shows the order as unpaid.
    if (!isStillHere()) refetchTopPage()
    await new Promise((resolve) => setTimeout(resolve, readingTime))
    // Users who have left the payment page can go back and pay again. Warn them in that case.
    if (!isStillHere()) addUnconfirmedAction({ ...record, done: true })
    await openPaymentResult(isStillHere, fields.order_type ?? OrderKind.goods, next)
  }
}

async function payInOtherApp(
  { options, fields, record, isStillHere }: CheckedPayment,
  channel: 'alipay' | 'weChat' | 'weChatBrowser',
): Promise<PaymentOutcome> {
  const { send = api.payment.CZ_doPay, prepareForWeChatBrowser, next, loading } = options
  const prepare = channel === 'weChatBrowser' && prepareForWeChatBrowser ? prepareForWeChatBrowser : send
  // A missing response throws an error, which ends the payment. No money has moved yet, so the user can simply try
  // again.
  const reply = await waitForPaymentReply(prepare(fields), loading)
  if (typeof reply === 'string') return reply
  // Users who have left the page no longer want to pay, and no money has moved yet.
  if (!isStillHere()) return 'aborted'

  const prepared = reply.data as PreparedPayment | null
  const alipayPageUrl = channel === 'alipay' && prepared?.pay_info?.url
  if (alipayPageUrl) {
    const isRecorded = getUnconfirmedPayments(record.user).some(({ what }) => what === record.what)
    // Replace the record of an earlier attempt. If that attempt got no response, its record would last much longer than
    // the new one.
    if (isRecorded) addUnconfirmedAction(record)
    return () => $navTo(alipayPageUrl)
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
  // If the payment app doesn't report a result, the payment stays unconfirmed.
  if (isPaid !== undefined) markActionDone(record, isStillHere)
  return doNothing
}

/**
 * Waits for the reply to a payment request. Returns the reply if the server accepts the request. Shows the server's
 * error message if it refuses. Throws if there is no response.
 */
async function waitForPaymentReply(
  request: Promise<Reply<unknown>>,
  loading = '',
): Promise<Reply<unknown> | 'needsLogin' | 'aborted'> {
  const reply = await withLoading(request, loading)
  if (reply.code === 1) return reply
  if (needsLogin(reply)) return 'needsLogin'
  toast(getErrorMessage(reply, '支付失败'))
  return 'aborted'
}

/** Waits until the page and the user have loaded. Otherwise the order could lack its price or its buyer. */
const ensurePageAndUserLoaded = (payer?: Payer) => (payer ? ensurePageLoaded() : ensurePageLoaded(waitForUser()))

/**
 * Reloads the user, which clears `store.login` if the login has expired on the server. Returns false if there is no
 * response, or if the user leaves the page.
 */
const ensureUserReloaded = () => ensureLoaded($getUserInfo())

/** Asks users with an expired login whether to log in or to pay as a guest. Returns whether the payment continues. */
async function confirmGuestPayment() {
  if (store.login && !(await ensureUserReloaded())) return false
  // `hasUser` also recognizes users who have gone back from the login page, although that page deletes expired logins.
  const isLoginExpired = !store.login && store.hasUser()
  if (!isLoginExpired) return true
  const wantsLogin = await askYesNo({
    title: '登录已经过期了',
    content: '登录后支付，可使用您的优惠券和卡。',
    confirmText: '去登录',
    cancelText: '不登录，直接支付',
  })
  if (wantsLogin) void openLoginPage()
  // The answer is undefined if the user has closed the question.
  return wantsLogin === false
}

/**
 * Makes sure that the user is logged in and has a payment password. Otherwise opens the page where the user can log in
 * or set the password. Returns whether the app can ask for the password now.
 */
export async function requirePaymentPassword() {
  if (!(await requireLogin())) return false
  await waitForUser()
  const hasPassword = Number(store.userInfo.pay_password) === 1
  if (!hasPassword) void push('pages/my/set/paypasd/paypasd')
  return hasPassword
}

/**
 * Tells the user that a payment got no response and may have been successful. Offers to open the page where the user
 * can check this. Also reloads the balance and the current page.
 */
async function showUnknownPaymentResult({ look: statusPage, bill: statusPageName }: PaymentStatusPage) {
  void $getUserInfo()
  emitToTopPage('show')
  const opensStatusPage = await showConfirm({
    title: '支付结果未知',
    content: `网络不太好，款项可能已付出。请先查看${statusPageName}和余额，以免重复付款。`,
    confirmText: `查看${statusPageName}`,
    cancelText: '知道了',
  })
  if (opensStatusPage) await openOrRefetchPage(statusPage)
}

/**
 * Asks for confirmation if the user may have paid the same order before. If any earlier payment got no response, asks
 * before the next one, whatever it's for, because the user may not know that the money is gone.
 */
async function confirmRepeatedPayment(
  record: UnconfirmedPayment,
  { payer, allowGuests }: PayOptions,
): Promise<'continue' | PaymentOutcome> {
  const unconfirmedPayments = getUnconfirmedPayments(record.user)
  const samePayment = unconfirmedPayments.find(({ what }) => what === record.what)
  const earlierPayment = samePayment ?? unconfirmedPayments.find(({ lost, passed }) => lost && !passed)
  if (!earlierPayment) return 'continue'

  if (earlierPayment.lost) {
    // The question contains the balance, so load the current one.
    if (!(await ensureUserReloaded())) return 'aborted'
    if (!payer && !allowGuests && !store.login) return 'needsLogin'
  }
  const shouldPay = await askYesNo(createRepeatQuestion(earlierPayment, payer))
  // The user has closed the question.
  if (shouldPay === undefined) return 'aborted'
  if (!shouldPay) return () => openOrRefetchPage(earlierPayment.look)

  if (!samePayment) {
    // From now on, only ask about the earlier payment if the user pays the same order again.
    addUnconfirmedAction({ ...earlierPayment, passed: true })
  } else if (!earlierPayment.lost) {
    // The user knows from the payment app that the order is unpaid. After a lost response, not even the user can know
    // that, so the record stays.
    removeUnconfirmedAction(earlierPayment)
  }
  return 'continue'
}

function createRepeatQuestion({ bill: statusPageName, lost, done, app, begun }: UnconfirmedPayment, payer?: Payer) {
  const cancelText = `查看${statusPageName}`
  if (lost) {
    const balance = payer ? '' : `当前余额 ¥${store.userInfo.balance || 0}。`
    return {
      title: '上一笔可能已支付成功',
      content: `请先查看${statusPageName}，以免重复付款。${balance}`,
      confirmText: '继续付款',
      cancelText,
    }
  }
  const time = formatRelativeDate(begun / 1000)
  if (done) {
    return { title: `${time} 已支付成功`, content: '继续支付将再次扣款。', confirmText: '再次支付', cancelText }
  }
  return {
    title: `${time} 的${app}支付完成了吗？`,
    content: `如已支付，请勿重复付款，可在${statusPageName}中查看。`,
    confirmText: '继续付款',
    cancelText,
  }
}
