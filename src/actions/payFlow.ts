import { api, ask, type Reply } from '@/api'
import { toastDone } from '@/common/feedback'
import { $navTo } from './navigate'
import { $pay } from './pay'
import { storage } from '@/common/storage'
import { $getUserInfo } from './user'
import { push, replace, replaceUrl } from '@/runtime'
import { store } from '@/store'

/** How one pays: 1 WeChat, 2 Alipay, 4 balance with the payment password, 5 talent wallet. */
export type PayType = 1 | 2 | 4 | 5

type PayOrder = Record<string, unknown> & { order_type?: number }

interface PayPlan {
  /** The fields of what is paid. Gives nothing back when something is missing and the page has said so. */
  order: (type: PayType) => PayOrder | undefined
  /** Address of the page that takes this one's place when it is paid, if not the usual result page;
   * or what to do instead, for payments that end within the app. */
  result?: string | (() => unknown)
  /** Asks the server to take the payment, or to prepare it for WeChat or Alipay. */
  send?: (order: PayOrder) => Promise<Reply<any>>
  /** WeChat is paid from the app itself, not in the operator's mini program. */
  weChatInApp?: boolean
}

/**
 * Pays an order in the way that the user chose in `paywrap`:
 *
 *     const pay = payFlow({
 *       order: () => ({ order_type: 25, money: plan.price, vip_time: plan.seconds }),
 *       result: pageUrl('pages/my/order/order'),
 *     })
 */
export function payFlow({ order, result, send = api.payment.CZ_doPay, weChatInApp }: PayPlan) {
  const landing = typeof result === 'string' ? result : ''
  let underWay = false

  async function request(fields: PayOrder) {
    if (underWay) return undefined
    underWay = true
    const call = send(fields).then((reply) => (reply.code === 1 ? reply : { ...reply, msg: reply.msg || '支付失败' }))
    return ask(call, { loading: true }).finally(() => (underWay = false))
  }

  return async function pay(type: PayType, password?: string) {
    if (!signedIn()) return
    const chosen = order(type)
    if (!chosen) return
    const fields = { ...chosen, type, ...(type === 4 && { password }) }
    // The mini program prices and pays the order itself, and tells nothing back.
    if (type === 1 && !weChatInApp) return void $pay.appletPay(fields)

    const reply = await request(fields)
    if (!reply) return
    const orderType = chosen.order_type ?? 1
    if (type === 1) return void $pay.wxpay(reply.data, orderType, landing)
    if (type === 2) {
      const cashier = reply.data?.pay_info?.url
      return void (cashier ? $navTo(cashier) : $pay.alipay(reply, orderType, landing))
    }
    toastDone('支付成功')
    void $getUserInfo()
    if (typeof result === 'function') result()
    else void (result ? replaceUrl(result) : replace('pages/publicPage/successpay', { type: orderType }))
  }
}

function signedIn() {
  if (storage.get('token_mobile')) return true
  void push('pages/login/login')
  return false
}

/** Whether the user can be asked for the payment password; who has none is led to setting it. */
export function readyForPassword() {
  if (!signedIn()) return false
  if (Number(store.userInfo.pay_password) === 1) return true
  void push('pages/my/set/paypasd/paypasd')
  return false
}
