/*
 * Sends a logged-in driver's request for an order, then leads to the payment page with the fee id
 * from the reply.
 */
import { requireLogin } from '@/actions/requireLogin'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'
import { freightOffered } from '@/records/freight'
import { pageUrl, push } from '@/runtime'

/** A driver takes an order, and pays his fee for it at once. */
export async function takeFreight(id: Numeric | undefined, done = '接单成功') {
  if (!(await requireLogin('请先登录'))) return
  // Shared by the two closures below: `call` fills it from the reply, and `next` reads it when it
  // runs, not when `submit` is called.
  let orderId: Numeric | undefined
  async function call() {
    const reply = await api.door.sjJiedan({ id })
    orderId = reply.data?.orderId
    return reply
  }
  const lost = '可能已经接到了，先看看自己的订单'
  const look = pageUrl('pages/my/driverorder/freightDriver', { status: freightOffered })
  await submit({
    call,
    loading: '接单中...',
    noResponseMessage: lost,
    statusPage: look,
    successMessage: done,
    next: () => push('pages/pay/vxPay', { orderId }),
  })
}
