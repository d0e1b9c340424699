import type { Reply } from '@/api'
import { back, createPageCheck } from '@/runtime'
import { store } from '@/store'
import { submit } from './submit'

/**
 * Redeems a code that a merchant has scanned, and then closes the page, even if the server rejects the code. The
 * message stays visible long enough for the merchant to show it to the customer:
 *
 *     redeemCodeAndLeave(() => api.coupon.CuponCom({ … }), '成功核销')
 */
export async function redeemCodeAndLeave(send: () => Promise<Reply>, successMessage: string) {
  const isStillHere = createPageCheck()
  let isRejected = false
  async function call() {
    const reply = await send()
    isRejected = reply.code !== 1
    return reply
  }
  await submit({
    call,
    loading: true,
    noResponseMessage: '网络不太好，可能已核销，请重新扫码确认',
    successMessage,
    successDuration: 8000,
    errorDuration: 5000,
    next: back,
    messageDelay: 800,
  })
  // If the login has expired, keep the page open, because the user returns to it after logging in.
  if (isRejected && store.login && isStillHere()) await back()
}
