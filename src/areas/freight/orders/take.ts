import { signInFirst } from '@/runtime/signInFirst'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/same'
import { pageUrl, push, stillHere } from '@/runtime'
import { store } from '@/store'

/** A driver takes an order, and pays his fee for it at once. */
export async function takeFreight(id: Numeric | undefined, done = '接单成功') {
  const here = stillHere()
  if (!store.login) {
    toast('请先登录')
    setTimeout(() => here() && void signInFirst(), 500)
    return
  }
  let orderId: Numeric | undefined
  async function call() {
    const reply = await api.door.sjJiedan({ id })
    orderId = reply.data?.orderId
    return reply
  }
  const lost = '可能已经接到了，先看看自己的订单'
  const look = pageUrl('pages/my/driverorder/freightDriver', { status: 2 })
  await submit({ call, loading: '接单中...', lost, look, done, next: () => push('pages/pay/vxPay', { orderId }) })
}
