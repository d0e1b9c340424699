import { ref, shallowRef } from 'vue'
import { submit } from '@/actions/submit'
import { api, withErrorToast, getErrorMessage, type Reply } from '@/api'
import { requireLoginOnShow } from '@/actions/pageAccess'
import { useAsyncData } from '@/components/show/useAsyncData'
import { createPageCheck } from '@/runtime'
import type { CardPrize } from './campaignReplies'

/** The server's words, or ours where it has none. */
async function worded<Data>(call: Promise<Reply<Data, unknown>>, done: string, failed: string): Promise<Reply<Data>> {
  const reply = await call
  return { ...reply, msg: getErrorMessage(reply, reply.code === 1 ? done : failed) }
}

/** The current batch of pickup cards, for the signed-in user or for people without an account. */
export function useCardBatch(account = true) {
  if (account) requireLoginOnShow()
  const { shopCouponBatch, shopCouponBatchNoToken } = api.couponMore
  return useAsyncData(() => worded(account ? shopCouponBatch({}) : shopCouponBatchNoToken({}), '', '请求失败'), {
    reloadOnShow: true,
  })
}

/** Sends a reservation or takes a prize, and says how it went; tells whether the server agreed. */
export async function tell(call: () => Promise<Reply<unknown, unknown>>, deed: '预约' | '领取') {
  const reply = await submit({
    call: () => worded(call(), `${deed}成功`, `${deed}失败`),
    loading: true,
    noResponseMessage: `可能已经${deed}了，稍后看看`,
    successMessage: true,
  })
  return Boolean(reply)
}

/** Draws, or shows again what was drawn: a moment of waiting, then the prize. */
export function useCardDraw(call: () => Promise<Reply<CardPrize | null>>) {
  const waiting = ref(false)
  const prize = shallowRef<CardPrize>()
  /** The prize lies open. */
  const shown = ref(false)

  async function look() {
    const reply = await withErrorToast(call, { loading: true })
    if (!reply) return
    prize.value = reply.data ?? {}
    shown.value = true
  }
  async function draw() {
    const isStillHere = createPageCheck()
    waiting.value = true
    await new Promise((done) => setTimeout(done, 2000))
    waiting.value = false
    if (isStillHere()) await look()
  }
  return { waiting, prize, shown, look, draw }
}
