import { requireLogin } from '@/actions/requireLogin'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'
import { freightOffered } from '@/records/freight'
import { pageUrl, push } from '@/runtime'

/** Lets the driver take a freight order, then opens the payment page for the driver's service fee. */
export async function takeFreightOrder(id: Numeric | undefined, successMessage = '接单成功') {
  if (!(await requireLogin('请先登录'))) return
  let serviceFeeId: Numeric | undefined
  async function sendRequest() {
    const reply = await api.door.sjJiedan({ id })
    serviceFeeId = reply.data?.orderId
    return reply
  }
  await submit({
    call: sendRequest,
    // An upload that the driver has cancelled may still be running.
    ignoreUploads: true,
    loading: '接单中...',
    noResponseMessage: '网络不太好，可能已接单，请先查看“待支付”订单',
    statusPage: pageUrl('pages/my/driverorder/freightDriver', { status: freightOffered }),
    successMessage,
    next: () => push('pages/pay/vxPay', { orderId: serviceFeeId }),
  })
}
