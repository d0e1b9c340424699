import { ref, shallowRef } from 'vue'
import { requireLoginOnShow } from '@/actions/pageAccess'
import { submit } from '@/actions/submit'
import { api, withErrorToast, getErrorMessage, type Reply } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import { createPageCheck } from '@/runtime'
import type { PickupCardPrize } from './campaignReplies'

interface DefaultMessages {
  successMessage?: string
  errorMessage: string
}

/** Waits for the server's reply. If the reply has no message, adds the default message for success or failure. */
async function withDefaultMessage<Data>(
  request: Promise<Reply<Data, unknown>>,
  { successMessage = '', errorMessage }: DefaultMessages,
): Promise<Reply<Data>> {
  const reply = await request
  const defaultMessage = reply.code === 1 ? successMessage : errorMessage
  return { ...reply, msg: getErrorMessage(reply, defaultMessage) }
}

/**
 * Loads the current batch of pickup cards each time the page is shown. The page requires a login, unless you set
 * `allowGuests`.
 */
export function usePickupCardBatch({ allowGuests = false } = {}) {
  if (!allowGuests) requireLoginOnShow()
  function loadBatch() {
    const { shopCouponBatch, shopCouponBatchNoToken } = api.couponMore
    const request = allowGuests ? shopCouponBatchNoToken({}) : shopCouponBatch({})
    return withDefaultMessage(request, { errorMessage: '请求失败' })
  }
  return useAsyncData(loadBatch, { reloadOnShow: true })
}

/**
 * Sends a request to reserve a pickup card (`预约`) or to claim a prize (`领取`), and shows the result as a toast. Returns
 * whether the request succeeded.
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
    // Show the message from the reply, which `withDefaultMessage` has added if necessary.
    successMessage: true,
  })
  return Boolean(reply)
}

/** Duration of the draw animation in milliseconds. */
const animationDuration = 2000

/**
 * Manages a pickup card draw. `draw` plays an animation and then shows the prize. `showPrize` skips the animation. You
 * can call both functions repeatedly, because `loadPrize` always loads the same prize.
 */
export function usePickupCardDraw(loadPrize: () => Promise<Reply<PickupCardPrize | null>>) {
  const isDrawing = ref(false)
  const prize = shallowRef<PickupCardPrize>()
  const isPrizeOpen = ref(false)

  async function showPrize() {
    const reply = await withErrorToast(loadPrize, { loading: true })
    if (!reply) return
    prize.value = reply.data ?? {}
    isPrizeOpen.value = true
  }

  async function draw() {
    const isStillHere = createPageCheck()
    isDrawing.value = true
    await new Promise((resolve) => setTimeout(resolve, animationDuration))
    isDrawing.value = false
    if (isStillHere()) await showPrize()
  }

  return { isDrawing, prize, isPrizeOpen, showPrize, draw }
}
