import { ref, shallowRef } from 'vue'
import { submit } from '@/actions/submit'
import { api, withErrorToast, getErrorMessage, type Reply } from '@/api'
import { requireLoginOnShow } from '@/actions/pageAccess'
import { useAsyncData } from '@/components/show/useAsyncData'
import { createPageCheck } from '@/runtime'
import type { CardPrize } from './campaignReplies'

interface DefaultMessages {
  successMessage: string
  errorMessage: string
}

/** Waits for a reply and fills in a message if the server has sent none. */
async function withDefaultMessage<Data>(
  request: Promise<Reply<Data, unknown>>,
  { successMessage, errorMessage }: DefaultMessages,
): Promise<Reply<Data>> {
  const reply = await request
  const defaultMessage = reply.code === 1 ? successMessage : errorMessage
  return { ...reply, msg: getErrorMessage(reply, defaultMessage) }
}

/**
 * Loads the current batch of pickup cards each time the user sees the page. The page requires a login unless
 * `allowGuests` is set.
 */
export function usePickupCardBatch({ allowGuests = false } = {}) {
  if (!allowGuests) requireLoginOnShow()
  const { shopCouponBatch, shopCouponBatchNoToken } = api.couponMore
  const loadBatch = () => (allowGuests ? shopCouponBatchNoToken({}) : shopCouponBatch({}))
  return useAsyncData(() => withDefaultMessage(loadBatch(), { successMessage: '', errorMessage: '请求失败' }), {
    reloadOnShow: true,
  })
}

/**
 * Reserves a pickup card (`预约`) or claims a prize (`领取`), and shows the result as a toast. Returns whether the server
 * has accepted the request.
 */
export async function submitPickupCardRequest(
  sendRequest: () => Promise<Reply<unknown, unknown>>,
  action: '预约' | '领取',
) {
  const defaultMessages = { successMessage: `${action}成功`, errorMessage: `${action}失败` }
  const reply = await submit({
    call: () => withDefaultMessage(sendRequest(), defaultMessages),
    loading: true,
    noResponseMessage: `网络不太好，可能已${action}，请稍后查看`,
    successMessage: true,
  })
  return Boolean(reply)
}

/** How long the draw seems to take, in milliseconds. */
const drawDuration = 2000

/**
 * Draws for a pickup card and shows the prize after a short animation. `loadPrize` asks the server for the prize, which
 * stays the same after the first request.
 */
export function usePickupCardDraw(loadPrize: () => Promise<Reply<CardPrize | null>>) {
  const isDrawing = ref(false)
  const prize = shallowRef<CardPrize>()
  const isPrizeOpen = ref(false)

  async function showPrize() {
    const reply = await withErrorToast(loadPrize, { loading: true })
    if (!reply) return
    prize.value = reply.data ?? {}
    isPrizeOpen.value = true
  }

  /** Shows an animation first, and then the prize. */
  async function draw() {
    const isStillHere = createPageCheck()
    isDrawing.value = true
    await new Promise((resolve) => setTimeout(resolve, drawDuration))
    isDrawing.value = false
    if (isStillHere()) await showPrize()
  }

  return { isDrawing, prize, isPrizeOpen, showPrize, draw }
}
