import { watch } from 'vue'
import { loadMerchant } from '@/actions/user'
import { requireLoginOnShow, denyAccess } from '@/actions/pageAccess'
import { toSuccessReply, getErrorMessage } from '@/api'
import { toast } from '@/common/feedback'
import { useAsyncData } from './useAsyncData'
import { replace, createPageCheck } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { store } from '@/store'

/**
 * The user's own shop, as it is when the page is shown; who has none is turned away, or led to where he can `apply` for
 * one. `AsyncContent` draws the waiting.
 */
export function useOwnShop(apply?: PagePath) {
  const isStillHere = createPageCheck()
  const shop = useAsyncData(
    async () => {
      const reply = store.login ? await loadMerchant() : undefined
      if (reply && reply.code !== 1) return { ...reply, msg: getErrorMessage(reply), data: undefined }
      if (store.login && !store.merchantInfo.id && isStillHere()) {
        const why = '您还不是商户'
        if (apply && (await replace(apply))) toast(why)
        else await denyAccess(why)
      }
      return toSuccessReply(store.merchantInfo)
    },
    { reloadOnShow: true },
  )
  // What is known already needn't be waited for, and what the page itself changes shows at once.
  watch(
    () => store.merchantInfo,
    (merchant) => merchant.id && (shop.data = merchant),
    { immediate: true },
  )
  requireLoginOnShow()
  return shop
}
