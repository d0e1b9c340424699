import { watch } from 'vue'
import { requireLoginOnShow, leavePageWithError } from '@/actions/pageAccess'
import { loadMerchant } from '@/actions/user'
import { toSuccessReply, getErrorMessage } from '@/api'
import { toast } from '@/common/feedback'
import { replace, createPageCheck } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { store } from '@/store'
import { useAsyncData } from './useAsyncData'

/**
 * Loads the user's own shop whenever the page appears. If the user has no shop, opens `applicationPage`, where the user
 * can apply for a shop, or returns to the previous page by default. Show the shop with `AsyncContent`:
 *
 *     const shop = useOwnShop()
 *     <AsyncContent v-slot="{ data }" :source="shop">{{ data.merchant_name }}</AsyncContent>
 */
export function useOwnShop(applicationPage?: PagePath) {
  const isStillHere = createPageCheck()

  async function rejectUser() {
    const message = '您还不是商户'
    const hasOpenedApplication = applicationPage && (await replace(applicationPage))
    if (hasOpenedApplication) toast(message)
    else await leavePageWithError(message)
  }

  async function loadOwnShop() {
    const reply = store.login ? await loadMerchant() : undefined
    const isRefused = reply && reply.code !== 1
    if (isRefused) return { ...reply, msg: getErrorMessage(reply), data: undefined }
    if (store.login && !store.merchantInfo.id && isStillHere()) await rejectUser()
    return toSuccessReply(store.merchantInfo)
  }

  const shop = useAsyncData(loadOwnShop, { reloadOnShow: true })
  // Show `store.merchantInfo` without waiting for the server, and again whenever it changes.
  watch(
    () => store.merchantInfo,
    (merchant) => {
      if (merchant.id) shop.data = merchant
    },
    { immediate: true },
  )
  requireLoginOnShow()
  return shop
}
