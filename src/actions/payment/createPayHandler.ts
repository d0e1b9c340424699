import { nextTick } from 'vue'
import { AbortedError, getErrorMessage, needsLogin, retryOnce } from '@/api'
import { toast, toastIfNoneSince } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { withLoading } from '@/common/withLoading'
import { canPayWithWeChat } from '@/platform/weChatBrowser'
import { PayType } from '@/records/payType'
import { createPageCheck, ensureLoaded, ensurePageLoaded } from '@/runtime'
import { markInputSent } from '@/runtime/confirmLeave'
import { openLoginAndWait } from '@/runtime/login'
import { emitPageEvent, getTopPage } from '@/runtime/stack'
import { store } from '@/store'
import { reloadUser, waitForUserOnly } from '../user'
import { askToLogInOrPayAsGuest } from './askToLogInOrPayAsGuest'
import { createTalentPayer, waitForOpenId } from './payer'
import {
  findOrderChangeMessage,
  getPaymentSnapshot,
  orderChangeMessage,
  fillUnknownValues,
  type PaymentSnapshot,
} from './paymentSnapshot'
import type { DefaultSendOptions, PaymentOutcome, PayOptions, PayOrder } from './payOptions'
import { getPaymentChannel, payThroughChannel, type PaymentChannel } from './payThroughChannel'
import { createUnconfirmedPayment, warnAboutDoublePayment } from './warnAboutDoublePayment'

/** Returns the amount that the user sees, in yuan. */
type GetAmount = () => Numeric | null | undefined

interface PaymentDetails {
  /** The payment password, if the user pays from the balance. */
  password?: string
  getAmount?: GetAmount
  /** The order and the amount that the user saw when the payment sheet opened. Defaults to what is on the screen now. */
  firstSnapshot?: PaymentSnapshot
  /** Returns whether the user has closed the payment sheet since the payment started. */
  isCancelled?: () => boolean
}

export interface PayHandler {
  (type?: PayType, details?: PaymentDetails): Promise<boolean>
  /**
   * Waits until the page has loaded. Returns whether the order and its amount are still the same, and tells the user if
   * not. Call this before opening the payment sheet, because the sheet would hide a change.
   */
  ensureOrderUnchanged: (getAmount: GetAmount) => Promise<boolean>
  /**
   * Returns whether the order is complete, and tells the user what is missing if not. `paywrap` calls this function
   * before it asks for the payment password.
   */
  canPay: (type: PayType) => Promise<boolean>
  getPaymentSnapshot: (amountInYuan?: Numeric | null) => PaymentSnapshot
}

/**
 * State of the current payment. The app allows only one payment at a time. After a successful payment, users can't pay
 * again until the next page has opened.
 */
let paymentState: 'inProgress' | 'finished' | undefined

/**
 * Creates the function that pays an order. Use it for everything that costs money. People only pay for what they see:
 * right before the payment, the function loads the page's data again, and pays nothing if the order has changed. It also
 * prevents double payments after quick taps or a lost response, and sends users without a valid login to the login page
 * and back. The `paywrap` sheet asks for the payment type and then calls the function:
 *
 *     const pay = createPayHandler({
 *       order: () => ({ order_type: OrderKind.housekeeping, orderid: order.id, money: order.price }),
 *       next: pageUrl('pages/my/order/order'),
 *     })
 *     <paywrap v-model:pay-show="paying" is-balance :money="order.price" @do-pay-type="pay" />
 *
 * The order's fields must match `PaymentParams` or, if you set `send`, the params of that method.
 *
 * The function resolves to true if the sheet can close: the payment is over, the order has changed, or the user wants to
 * check an earlier payment first. It resolves to false if the user can try again. Call it without a payment type if
 * `send` takes the money in its own way, such as from stored-value cards.
 */
export function createPayHandler<Order extends object>(
  options: PayOptions<Order> & DefaultSendOptions<Order>,
): PayHandler
export function createPayHandler(options: PayOptions): PayHandler {
  async function pay(type?: PayType, details: PaymentDetails = {}): Promise<boolean> {
    if (paymentState) {
      if (paymentState === 'inProgress') toast('正在付款，请稍等')
      return false
    }
    paymentState = 'inProgress'
    const page = getTopPage()
    let outcome: PaymentOutcome
    try {
      outcome = await checkAndPay(options, type, details)
    } finally {
      paymentState = undefined
    }
    if (outcome === 'aborted') return false
    if (outcome === 'needsLogin' || outcome === 'wantsLogin') {
      if (outcome === 'needsLogin') toast('请先登录')
      const isLoggedIn = await openLoginAndWait(page, findTalentPayer(options, type)?.openLogin)
      if (!isLoggedIn) return false
      // With 'wantsLogin', don't continue the payment, because the user first wants to choose coupons.
      const canContinue = outcome === 'needsLogin' && getPaymentChannel(options, type) !== 'server'
      if (canContinue) return pay(type, details)
      remindToPayAfterLogin()
      // Keep the payment sheet open.
      return false
    }
    paymentState = 'finished'
    // Don't wait for the next page, so that the payment sheet closes immediately.
    void Promise.resolve(outcome()).finally(() => (paymentState = undefined))
    return true
  }

  return Object.assign(pay, {
    async ensureOrderUnchanged(getAmount: GetAmount) {
      const startTime = performance.now()
      const earlierSnapshot = getPaymentSnapshot(options, getAmount())
      if (!(await ensurePageAndUserLoaded(options))) return false
      const message = findOrderChangeMessage(earlierSnapshot, getPaymentSnapshot(options, getAmount()))
      if (message) toastIfNoneSince(startTime, message)
      return !message
    },
    async canPay(type: PayType) {
      if (!(await ensurePageAndUserLoaded(options))) return false
      const order = options.order(type)
      if (typeof order === 'string') toast(order)
      return typeof order === 'object'
    },
    getPaymentSnapshot: (amountInYuan?: Numeric | null) => getPaymentSnapshot(options, amountInYuan),
  })
}

/**
 * Reminds users who had to log in during a payment that they still have to pay. After a quick login, they could believe
 * that the payment has succeeded.
 */
function remindToPayAfterLogin() {
  const duration = 4000
  toast('登录成功，刚才的订单尚未支付', duration)
}

/** Returns the talent portal account that pays, or undefined if the user of the app pays. */
const findTalentPayer = ({ payer }: PayOptions, type?: PayType) =>
  type === PayType.talentWallet ? createTalentPayer() : payer

/** Runs all checks that prevent wrong, failed and double payments, and then pays through the right channel. */
async function checkAndPay(
  options: PayOptions,
  type: PayType | undefined,
  details: PaymentDetails,
  { skipDoublePaymentWarning = false } = {},
): Promise<PaymentOutcome> {
  const { password, getAmount, firstSnapshot, isCancelled } = details
  const { allowGuests, reserve, prepareForWeChatBrowser } = options
  // People who open a payment link may not have the app, so don't tell them to pay there.
  const isPaymentLink = prepareForWeChatBrowser !== undefined
  if (isPaymentLink && !canPayWithWeChat()) {
    toast('请在微信中打开此链接付款')
    return 'aborted'
  }
  function isLoginMissing() {
    const talentPayer = findTalentPayer(options, type)
    const isLoggedIn = Boolean(talentPayer ? talentPayer.id() : store.login)
    const canPayAsGuest = type === PayType.weChat && allowGuests
    return !isLoggedIn && !canPayAsGuest
  }
  if (isLoginMissing()) return 'needsLogin'

  const page = getTopPage()
  const isStillHere = createPageCheck()
  const getCurrentSnapshot = () => getPaymentSnapshot(options, getAmount?.())
  const acceptedSnapshot = await getAcceptedSnapshot(options, type, getCurrentSnapshot, firstSnapshot)
  if (typeof acceptedSnapshot === 'string') return acceptedSnapshot
  const orderBeforeReload = options.order(type)
  // Nothing is left to pay for. Return a function, so that the payment sheet closes.
  if (orderBeforeReload === undefined) return () => toast(orderChangeMessage)
  if (typeof orderBeforeReload === 'string') toast(orderBeforeReload)
  if (typeof orderBeforeReload !== 'object') return 'aborted'

  const wasLoggedIn = store.login
  const record = createUnconfirmedPayment(options, type)
  const answer = skipDoublePaymentWarning ? 'continue' : await warnAboutDoublePayment(record, options)
  if (answer !== 'continue') return answer

  const reloadTime = performance.now()
  const isReloaded = await reloadPricesAndUser(options)
  // Check the login first, because an expired login also makes the reload fail.
  if (isStillHere() && isLoginMissing()) return 'needsLogin'
  if (isCancelled?.()) return 'aborted'
  // If the login has expired during the checks, the order no longer contains the user's coupons and cards. Start again,
  // so that the app asks whether to log in or to pay as a guest.
  const hasLoginExpired = wasLoggedIn && !store.login
  if (isStillHere() && hasLoginExpired) return checkAndPay(options, type, details, { skipDoublePaymentWarning: true })
  if (!isReloaded) return 'aborted'
  const order = options.order(type)
  const changeMessage = findOrderChangeMessage(acceptedSnapshot, getCurrentSnapshot())
  if (typeof order !== 'object' || changeMessage) {
    const message = typeof order === 'string' ? order : (changeMessage ?? orderChangeMessage)
    return () => toastIfNoneSince(reloadTime, message)
  }

  const channel = getPaymentChannel(options, type)
  const fields: PayOrder = { ...order, ...(await getPaymentMethodFields(channel, type, password)) }
  if (reserve) {
    const reservedFields = await reserve(fields)
    if (!reservedFields || !isStillHere()) return 'aborted'
    Object.assign(fields, reservedFields)
  }

  const outcome = await payThroughChannel({ options, type, fields, record, isStillHere }, channel)
  // The order now contains the user's input, such as a long note, so the app no longer has to warn about losing it.
  if (typeof outcome === 'function') markInputSent(page)
  return outcome
}

/** Returns the fields of the payment request that depend on the payment method. */
async function getPaymentMethodFields(channel: PaymentChannel, type?: PayType, password?: string) {
  if (channel === 'weChatBrowser') return { type: PayType.inWeChat, openid: await withLoading(waitForOpenId()) }
  if (type === PayType.balance) return { type, password }
  return type ? { type } : {}
}

/**
 * Returns the order and the amount that the user has accepted by tapping a payment method, or the reason why the payment
 * must stop. If the order is incomplete, because the page has just opened or the user has just logged in, waits until it
 * has loaded. Doesn't wait for a mere reload, because the user has accepted the order that is on the screen.
 */
async function getAcceptedSnapshot(
  options: PayOptions,
  type: PayType | undefined,
  getCurrentSnapshot: () => PaymentSnapshot,
  firstSnapshot?: PaymentSnapshot,
) {
  const isComplete = typeof options.order() === 'object'
  if (!isComplete && !(await ensurePageAndUserLoaded(options))) return 'aborted'
  const snapshot = fillUnknownValues(firstSnapshot, getCurrentSnapshot())
  const canContinueAsGuest = options.allowGuests && getPaymentChannel(options, type) === 'miniProgram'
  if (!canContinueAsGuest || !store.hasExpiredLogin()) return snapshot
  // The order no longer contains the user's coupons and cards, so the user has to agree to pay without them.
  const answer = await askToLogInOrPayAsGuest()
  return answer === 'paysAsGuest' ? getCurrentSnapshot() : answer
}

/**
 * Waits until the page has loaded. Also waits for the app's user, unless another account pays. Otherwise, the order
 * could lack its price or its buyer.
 */
const ensurePageAndUserLoaded = ({ payer }: PayOptions) => ensurePageLoaded(payer ? undefined : waitForUserOnly())

/**
 * Loads the user again. Stops the payment if the server returns an error twice, because the price may depend on the
 * user's membership. The caller handles an expired login.
 */
async function reloadUserForPayment() {
  // `reloadUser` returns undefined for guests.
  const reply = await retryOnce(reloadUser)
  const isRefused = reply && reply.code !== 1 && !needsLogin(reply)
  if (!isRefused) return
  toast(getErrorMessage(reply))
  throw new AbortedError()
}

/**
 * Loads the page's prices and the user's data again. Returns false if the payment must stop, because a request has
 * failed or the user has left the page. If the login has expired on the server, this also clears `store.login`.
 */
async function reloadPricesAndUser(options: PayOptions) {
  // Let missing data load first, because the event below only reloads data that has loaded before.
  if (!(await ensurePageAndUserLoaded(options))) return false
  // The page's loaders listen to this event, and return a promise for their new data.
  const pricesRequest = emitPageEvent(getTopPage(), 'beforePayment')
  const isReloaded = await ensureLoaded(pricesRequest, options.payer ? undefined : reloadUserForPayment())
  // Wait until the payment sheet shows the new amount.
  await nextTick()
  return isReloaded
}
