/*
 * Lets a buyer cancel, receive or pay for a beef order. Cancelling and receiving share one path:
 * confirm, send the new status, then reload. For payment, the page first picks an order, and the
 * pay handler later builds its request from that shared choice.
 */
import { ref } from 'vue'
import { createPayHandler } from '@/actions/createPayHandler'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { showConfirm, toast } from '@/common/feedback'
import { toCents } from '@/common/money'
import { PayType } from '@/records/payType'
import { store } from '@/store'
import { cancelled, done, type BeefOrder } from './beefOrder'

const moves = {
  cancel: { status: cancelled, question: '是否取消订单？', deed: '取消订单', failed: '取消订单失败' },
  receive: { status: done, question: '是否确认收货？', deed: '确认收货', failed: '确认收货失败' },
}

/** WeChat takes less than this, in cents. */
const limit = 500_000

async function offerCard(title: string, content: string) {
  if (await showConfirm({ title, content, confirmText: '购买', cancelText: '关闭' })) toast('开发中...')
}

/** What the buyer does with an order, and with what the page then loads anew. */
export function beefSteps(reload: () => unknown) {
  async function move({ id }: BeefOrder, to: keyof typeof moves) {
    const { status, question, deed, failed } = moves[to]
    if (!(await showConfirm({ content: question, confirmText: deed }))) return
    const call = () => api.cattel.changeStatus({ id, status })
    // The reload runs only if `submit` returns something truthy, so a failed change leaves the
    // page as it is.
    if (await submit({ call, successMessage: `${deed}成功`, errorMessage: failed })) await reload()
  }

  const paying = ref(false)
  const chosen = ref<BeefOrder>()
  function startPaying(order: BeefOrder) {
    chosen.value = order
    paying.value = true
  }

  // Builds the payment fields from `chosen`, so `startPaying` has to run first. When a limit
  // applies, it returns undefined at once and doesn't wait for the dialog.
  function order(type?: PayType) {
    const { id: orderid, order_price } = chosen.value ?? {}
    const amount = toCents(order_price)
    // The limit itself is refused too: 4999.99 yuan is 499999 cents and passes, 5000.00 yuan
    // doesn't.
    if (type === PayType.weChat && amount >= limit) return void offerCard('支付限额', '订单限额,请购买卡。')
    if (type === PayType.balance && toCents(store.userInfo.balance) < amount)
      return void offerCard('余额不足', '余额不足,请购买卡。')
    return { orderid, niu_ka: 1, ...(type === PayType.weChat && { openid: store.userInfo.openid ?? '' }) }
  }
  const pay = createPayHandler({ order, next: reload, statusPage: 'pages/my/order/niuOrder' })

  return { move, paying, chosen, startPaying, pay }
}
