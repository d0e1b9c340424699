import { signedIn } from '@/actions/signedIn'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/same'
import { offered } from '@/records/freight'
import { pageUrl, push } from '@/runtime'

/** A driver takes an order, and pays his fee for it at once. */
export async function takeFreight(id: Numeric | undefined, done = '接单成功') {
  if (!(await signedIn('请先登录'))) return
  let orderId: Numeric | undefined
  async function call() {
    const reply = await api.door.sjJiedan({ id })
    orderId = reply.data?.orderId
    return reply
  }
  const lost = '可能已经接到了，先看看自己的订单'
  const look = pageUrl('pages/my/driverorder/freightDriver', { status: offered })
  await submit({ call, loading: '接单中...', lost, look, done, next: () => push('pages/pay/vxPay', { orderId }) })
}
