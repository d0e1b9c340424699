import { watch } from 'vue'
import { loadMerchant } from '@/actions/user'
import { onShowSignedIn, turnAway } from '@/actions/onlyFor'
import { found, refusal } from '@/api'
import { useLoaded } from './loaded'
import { stillHere } from '@/runtime'
import { store } from '@/store'

/** The user's own shop, as it is when the page is shown; who has none is turned away. `Loaded` draws the waiting. */
export function useOwnShop() {
  const here = stillHere()
  const shop = useLoaded(
    async () => {
      const reply = store.login ? await loadMerchant() : undefined
      if (reply && reply.code !== 1) return { ...reply, msg: refusal(reply), data: undefined }
      if (store.login && !store.merchantInfo.id && here()) await turnAway('您还不是商户')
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
