import { ref, shallowRef } from 'vue'
import { submit } from '@/actions/submit'
import { api, ask, refusal, type Reply } from '@/api'
import { onShowSignedIn } from '@/actions/onlyFor'
import { useLoaded } from '@/components/show/loaded'
import { stillHere } from '@/runtime'
import type { CardPrize } from './campaignReplies'

/** The server's words, or ours where it has none. */
async function worded<Data>(call: Promise<Reply<Data, unknown>>, done: string, failed: string): Promise<Reply<Data>> {
  const reply = await call
  return { ...reply, msg: refusal(reply, reply.code === 1 ? done : failed) }
}

/** The current batch of pickup cards, for the signed-in user or for people without an account. */
export function useCardBatch(account = true) {
  if (account) onShowSignedIn()
  const { shopCouponBatch, shopCouponBatchNoToken } = api.couponMore
  return useLoaded(() => worded(account ? shopCouponBatch({}) : shopCouponBatchNoToken({}), '', '请求失败'), {
    show: true,
  })
}

/** Sends a reservation or takes a prize, and says how it went; tells whether the server agreed. */
export async function tell(call: () => Promise<Reply<unknown, unknown>>, deed: '预约' | '领取') {
  const reply = await submit({
    call: () => worded(call(), `${deed}成功`, `${deed}失败`),
    loading: true,
    lost: `可能已经${deed}了，稍后看看`,
    done: true,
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
    const reply = await ask(call, { loading: true })
    if (!reply) return
    prize.value = reply.data ?? {}
    shown.value = true
  }
  async function draw() {
    const here = stillHere()
    waiting.value = true
    await new Promise((done) => setTimeout(done, 2000))
    waiting.value = false
    if (here()) await look()
  }
  return { waiting, prize, shown, look, draw }
}
