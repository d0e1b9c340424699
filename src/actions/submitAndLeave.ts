import type { Reply } from '@/api'
import { back, createPageCheck } from '@/runtime'
import { store } from '@/store'
import { submit } from './submit'

/**
 * Writes off what a shop has scanned. The page ends with the answer to its one request, whatever it is, and that can be
 * read long enough to be shown to the customer:
 *
 *     submitAndLeave(() => api.coupon.CuponCom({ … }), '成功核销')
 */
export async function submitAndLeave(send: () => Promise<Reply>, done: string) {
  const isStillHere = createPageCheck()
  let refused = false
  async function call() {
    const reply = await send()
    refused = reply.code !== 1
    return reply
  }
  const lost = '可能已经核销了，先看看订单的状态'
  await submit({
    call,
    loading: true,
    noResponseMessage: lost,
    successMessage: done,
    successDuration: 8000,
    errorDuration: 5000,
    next: back,
    messageDelay: 800,
  })
  // A refusal closes the page, too. But if the login has ended, the user comes back here after signing in.
  if (refused && store.login && isStillHere()) await back()
}
