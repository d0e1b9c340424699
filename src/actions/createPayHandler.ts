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
import { $pay, showResult, type AfterPayment } from './pay'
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

/** What the server makes ready for WeChat, WeChat's own browser or the cashier of Alipay. */
interface Prepared extends WxAppPayOrder {
  pay_info?: WxJsPayParams & { url?: string }
}

interface PayOptions {
  /** The fields of what is paid. Gives nothing back when something is missing and the page has said so. */
  order: (type?: PayType) => PayOrder | undefined
  /** The number of an order that exists, where another page names it by that and this one by its id. */
  orderNumber?: () => unknown
  /** Address of the page that takes this one's place when it is paid, if not the usual result page; or what
   * to do instead. */
  next?: AfterPayment
  /** Asks the server to take the payment, or to prepare it for WeChat or Alipay. */
  send?: (order: PayOrder) => Promise<Reply<unknown>>
  /** WeChat is paid from the app itself, not in the operator's mini program. A function is asked when it comes to that. */
  weChatInApp?: boolean | (() => boolean)
  /**
   * Prepares the payment for WeChat's own browser, which opens neither the app nor the mini program. It gets the
   * payer's `openid`, for which the page calls `identifyPayer` when it opens.
   */
  prepareForWeChatBrowser?: (order: PayOrder) => Promise<Reply<unknown>>
  /**
   * Reserves what is paid before any money moves. Gives back what that adds to the order, or nothing once the user
   * knows why not.
   */
  reserve?: (order: PayOrder) => Promise<Record<string, unknown> | undefined>
  /** Asks the server whether the order still waits for its payment, before the mini program gets it. */
  checkUnpaid?: (order: PayOrder) => Promise<Reply<unknown>>
  /** Somebody who isn't signed in can pay by WeChat, too. */
  allowGuests?: boolean
  /** Who pays, if it isn't the app's own user: `createTalentPayer()`. */
  payer?: Payer
  /** The list where the user finds what he has paid, if `getPaymentStatusPage` doesn't know it by the `order_type`. */
  statusPage?: PageTarget | (() => PageTarget)
  /** What he finds there, if not orders: "余额". */
  statusPageName?: string
  /** The words of the loading indicator, if not the usual ones. */
  loading?: string
}

const readingTime = 1000

/** One payment at a time, on whatever page it was started; one that is paid holds the others until the next page is there. */
let current: 'under way' | 'paid' | undefined

/**
 * Pays an order. Everything that takes money goes through it: it keeps people from paying twice, by quick taps or
 * because an answer was lost, and brings those whose login has ended to the login page and back. WeChat and Alipay then
 * open; where the money would leave at once, he sees first what he pays now, and taps again. `paywrap` asks how
 * to pay, holds its rows meanwhile, and closes when the payment is over:
 *
 *     const pay = createPayHandler({
 *       order: () => ({ order_type: OrderKind.membership, money: plan.price, vip_time: plan.seconds }),
 *       result: pageUrl('pages/my/order/order'),
 *     })
 *     <paywrap v-model:pay-show="paying" is-balance :money="plan.price" @do-pay-type="pay" />
 *
 * Without a type, `send` takes the money in a way of its own. Gives back whether the payment is over, or the user would
 * rather look first whether he has paid already; if not, he may try again.
 */
export function createPayHandler(plan: PayOptions) {
  async function pay(type?: PayType, password?: string): Promise<boolean> {
    if (current) {
      if (current === 'under way') toast('正在付款，请稍等')
      return false
    }
    current = 'under way'
    const page = getTopPage()
    let outcome: Outcome
    try {
      outcome = await take(plan, type, password)
    } finally {
      current = undefined
    }
    if (outcome === 'signIn') {
      if (!(await openLoginAndWait(page, plan.payer?.signIn))) return false
      return isOutside(type) ? pay(type) : toastStillUnpaid()
    }
    if (outcome) {
      // The sheet closes at once.
      current = 'paid'
      void Promise.resolve(outcome()).finally(() => (current = undefined))
    }
    return Boolean(outcome)
  }
  /** Whether the page lets it be paid so; if not, it has said why. Asked before the user types his password. */
  const canPay = async (type: PayType) => {
    return (await allKnown(plan.payer)) && Boolean(plan.order(type))
  }
  return Object.assign(pay, { canPay })
}

/** The phone may sign him in so fast that he believes it is paid. */
export function toastStillUnpaid() {
  toast('已经登录，刚才那笔还没有付', 4000)
  return false
}

/** WeChat and Alipay show what is paid before they take it. */
const isOutside = (type?: PayType) => Boolean(type && [PayType.weChat, PayType.alipay, PayType.inWeChat].includes(type))

/** What follows once the payment is over, or nothing if it isn't. */
type Outcome = (() => unknown) | 'signIn' | undefined

/** Who takes the money: the server itself at once, or an app that it prepares the payment for. */
function wayOf({ prepareForWeChatBrowser: prepares, weChatInApp }: PayOptions, type?: PayType) {
  if (!isOutside(type)) return 'atOnce'
  if (type === PayType.alipay) return 'alipay'
  if (type === PayType.inWeChat) return 'weChat'
  if (prepares && isWeChatBrowser()) return 'inWeChat'
  return (typeof weChatInApp === 'function' ? weChatInApp() : weChatInApp) ? 'weChat' : 'miniProgram'
}

/** A payment that nothing speaks against any more. */
interface Begun {
  plan: PayOptions
  type?: PayType
  fields: PayOrder
  payment: UnconfirmedPayment
  here: () => boolean
}

async function take(plan: PayOptions, type?: PayType, password?: string): Promise<Outcome> {
  const { order, payer, allowGuests } = plan
  const isGuest = () => !(payer ? payer.id() : store.login)
  if (!(type === PayType.weChat && allowGuests) && isGuest()) return 'signIn'
  const isStillHere = createPageCheck()
  if (!(await allKnown(payer))) return undefined
  const way = wayOf(plan, type)
  // Asked before `order` is called, since a guest's order holds no coupons or cards.
  if (way === 'miniProgram' && allowGuests && !(await userOrGuest())) return undefined
  const chosen = order(type)
  if (!chosen) return undefined
  const fields = {
    ...chosen,
    ...(type && { type }),
    ...(type === PayType.balance && { password }),
    ...(way === 'inWeChat' && { type: PayType.inWeChat, openid: storage.get('openid') ?? '' }),
  }
  const payment: UnconfirmedPayment = {
    // Right after the start the server may not have named him yet.
    user: payer ? payer.id() : (store.userInfo.id ?? storage.get('user_id')),
    // Without the type: some orders name that as well.
    what: hashOrder(order() ?? {}, plan.orderNumber?.()),
    app: type === PayType.alipay ? '支付宝' : '微信',
    begun: Date.now(),
    page: getTopPage()?.id,
    ...getPaymentStatusPage(chosen.order_type, plan),
  }
  const answer = await askFirst(payment, plan)
  if (answer !== true) return answer
  if ((way === 'miniProgram' || plan.reserve) && !allowGuests) {
    // Neither the mini program nor who reserves tells that a login has ended.
    if (!(await stillSignedIn())) return undefined
    if (isGuest()) return 'signIn'
  }
  if (plan.reserve) {
    const reserved = await plan.reserve(fields)
    if (!reserved || !isStillHere()) return undefined
    Object.assign(fields, reserved)
  }
  const begun = { plan, type, fields, payment, here: isStillHere }
  if (way === 'miniProgram') return payInMiniProgram(begun)
  return way === 'atOnce' ? payAtOnce(begun) : payOutside(begun, way)
}

async function payInMiniProgram({ plan, fields, payment, here }: Begun): Promise<Outcome> {
  const open = plan.checkUnpaid ? await askToPay(plan.checkUnpaid(fields), plan.loading) : true
  if (!open || open === 'signIn') return open || undefined
  if (!here()) return undefined
  const undo = addUnconfirmedAction(payment)
  // The server has just said that this one isn't paid, and would say so again: there is nothing to doubt.
  if (plan.checkUnpaid) removeUnconfirmedAction(payment)
  const opened = await $pay.appletPay(fields)
  if (!opened) return void undo()
  if (opened === 'paid') markActionDone(payment, here)
  return () => {}
}

async function payAtOnce({ plan, type, fields, payment, here }: Begun): Promise<Outcome> {
  const { send = api.payment.CZ_doPay, loading, next } = plan
  let reply: Reply<unknown> | 'signIn' | undefined
  try {
    const ask = () => askToPay(send(fields), loading)
    reply = await sendAndTrack(payment, ask, (answer) => (typeof answer === 'object' ? answer.code : 0))
  } catch (error) {
    if (!(error instanceof NoResponseError)) throw error
    return () => void tellLost(payment)
  }
  if (!reply || reply === 'signIn') return reply
  const words = type ? '支付成功' : getErrorMessage(reply, '支付成功')
  return async () => {
    toastSuccess(words)
    void $getUserInfo()
    // The user may have opened another page meanwhile, which still shows the order as unpaid.
    if (!here()) refetchTopPage()
    await new Promise((resolve) => setTimeout(resolve, readingTime))
    // He has left the paying page, but can come back to it and pay again: then he is asked first.
    if (!here()) addUnconfirmedAction({ ...payment, done: true })
    await showResult(here, fields.order_type ?? OrderKind.goods, next)
  }
}

async function payOutside(
  { plan, fields, payment, here }: Begun,
  way: 'alipay' | 'inWeChat' | 'weChat',
): Promise<Outcome> {
  const send = (way === 'inWeChat' && plan.prepareForWeChatBrowser) || plan.send || api.payment.CZ_doPay
  // Without an answer this throws: what was only to be prepared has cost nothing yet.
  const reply = await askToPay(send(fields), plan.loading)
  if (!reply || reply === 'signIn') return reply
  // Whoever has gone on no longer wants to pay, and nothing has been taken yet.
  if (!here()) return undefined
  const prepared = reply.data as Prepared | null
  const cashier = way === 'alipay' && prepared?.pay_info?.url
  if (cashier) {
    // Once Alipay has it, an older doubt lasts no longer than any other does there.
    if (getUnconfirmedPayments(payment.user).some(({ what }) => what === payment.what)) addUnconfirmedAction(payment)
    return () => $navTo(cashier)
  }
  const then = [fields.order_type ?? OrderKind.goods, plan.next] as const
  const open = () => {
    if (way === 'alipay') return $pay.alipay(reply, ...then)
    return way === 'inWeChat' ? $pay.browserPay(prepared?.pay_info, ...then) : $pay.wxpay(prepared, ...then)
  }
  const undo = addUnconfirmedAction(payment)
  const paid = await open()
  if (paid) markActionDone(payment, here)
  else if (paid === false) undo()
  return paid === false ? undefined : () => {}
}

/** Gives back the reply when the server agreed, and what it wants first; a refusal is shown. Without an answer it throws. */
async function askToPay(call: Promise<Reply<unknown>>, loading = '') {
  const reply = await withLoading(call, loading)
  if (reply.code === 1) return reply
  if (needsLogin(reply)) return 'signIn'
  return void toast(getErrorMessage(reply, '支付失败'))
}

/** Waits for what the page shows and for who is signed in, or the order would lack its price or its buyer. */
const allKnown = (payer?: Payer) => (payer ? ensurePageLoaded() : ensurePageLoaded(waitForUser()))

/** The server may have ended the login since. */
const stillSignedIn = () => ensureLoaded($getUserInfo())

/** Whose login has ended may sign in again, or pay as a guest; he is asked which. Gives back whether he pays now. */
async function userOrGuest() {
  if (store.login && !(await stillSignedIn())) return false
  // The login page has dropped what was left of his login, and he may have gone back from there.
  if (store.login || !store.hasUser()) return true
  const content = '登录后再付，可以用你的优惠券和卡。'
  const signsIn = await askYesNo({
    title: '登录已经过期了',
    content,
    confirmText: '去登录',
    cancelText: '不登录，直接付',
  })
  if (signsIn) void openLoginPage()
  return signsIn === false
}

/** Whether the user can be asked for the payment password; who has none is led to setting it. */
export async function requirePaymentPassword() {
  if (!(await requireLogin())) return false
  await waitForUser()
  if (Number(store.userInfo.pay_password) === 1) return true
  void push('pages/my/set/paypasd/paypasd')
  return false
}

/** Nobody knows whether it is paid: the user looks for himself, at a page that has asked anew. */
async function tellLost({ look, bill }: PaymentStatusPage) {
  void $getUserInfo()
  emitToTopPage('show')
  const content = `没有收到答复，这笔钱可能已经付出去了。先看看${bill}和余额，免得付两次。`
  if (await showConfirm({ title: '不知道付成了没有', content, confirmText: `看${bill}`, cancelText: '知道了' }))
    await openOrRefetchPage(look)
}

/**
 * Asks before what may be paid already is paid again. After a lost answer that can be any order of this user. Gives back
 * whether it goes on, or what shows him his orders, if he wants to see them first; nothing when he only closes the question.
 */
async function askFirst(payment: UnconfirmedPayment, { payer, allowGuests }: PayOptions): Promise<true | Outcome> {
  const own = getUnconfirmedPayments(payment.user)
  const same = own.find(({ what }) => what === payment.what)
  const doubt = same ?? own.find(({ lost, passed }) => lost && !passed)
  if (!doubt) return true
  const { look, bill, lost, done, app, begun } = doubt
  // Without an answer this ends the payment, too: what stood there would be the old balance.
  if (lost && !(await stillSignedIn())) return undefined
  // So does a login that has ended.
  if (lost && !payer && !allowGuests && !store.login) return 'signIn'
  const time = formatRelativeDate(begun / 1000)
  const question = lost
    ? {
        title: '上一笔可能已经付过了',
        content: `先看看${bill}，免得付两次。${payer ? '' : `余额现在是 ¥${store.userInfo.balance || 0}。`}`,
        confirmText: '继续付款',
      }
    : done
      ? { title: `${time} 已经付好了`, content: '再付一次会再扣一次钱。', confirmText: '再付一次' }
      : { title: `${time} 在${app}付好了吗？`, content: `付好了就不用再付，${bill}里看得到。`, confirmText: '继续付款' }
  const yes = await askYesNo({ ...question, cancelText: `看${bill}` })
  if (yes === false) return () => openOrRefetchPage(look)
  if (yes && !same) addUnconfirmedAction({ ...doubt, passed: true })
  // Who was in WeChat knows. After a lost answer nobody does, until the same is paid for certain.
  else if (yes && !lost) removeUnconfirmedAction(doubt)
  return yes
}
