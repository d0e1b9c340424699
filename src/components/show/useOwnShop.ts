import { watch } from 'vue'
import { loadMerchant } from '@/actions/user'
import { onShowSignedIn, turnAway } from '@/actions/onlyFor'
import { found, refusal } from '@/api'
import { toast } from '@/common/feedback'
import { useLoaded } from './loaded'
import { replace, stillHere } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { store } from '@/store'

/**
 * The user's own shop, as it is when the page is shown; who has none is turned away, or led to where he can `apply` for
 * one. `Loaded` draws the waiting.
 */
export function useOwnShop(apply?: PagePath) {
  const here = stillHere()
  const shop = useLoaded(
    async () => {
      const reply = store.login ? await loadMerchant() : undefined
      if (reply && reply.code !== 1) return { ...reply, msg: refusal(reply), data: undefined }
      if (store.login && !store.merchantInfo.id && here()) {
        const why = '您还不是商户'
        if (apply && (await replace(apply))) toast(why)
        else await turnAway(why)
      }
      return found(store.merchantInfo)
    },
    { show: true },
  )
  // What is known already needn't be waited for, and what the page itself changes shows at once.
  watch(
    () => store.merchantInfo,
    (merchant) => merchant.id && (shop.data = merchant),
    { immediate: true },
  )
  onShowSignedIn()
  return shop
}
